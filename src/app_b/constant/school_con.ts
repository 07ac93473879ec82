// The school's clock counts game seconds: one shows as two minutes, so an hour has 30 and a day 720.

export const HOUR = 30;
export const SECONDS = 720;

/** Number of days in a term. The first term has only two. */
export const TERM = 4;
export const TERM_SECOND = 2880;
export const FIRST_TERM_SECOND = 1440;

/** Number of points that bring one coin in the prize of an exam. */
export const POINTS_PER_COIN = 10;

export const SHADOWOPEN = 165;
export const LIGHTCLOSE = 180;
export const MORNING = 195;
export const FIRSTCLASS = 225;
export const COOKING = 255;
export const SHOPAM = 270;
export const SECONDCLASS = 300;
export const DINNER = 345;
export const THIRDCLASS = 420;
export const SHOPPM = 465;
export const FREEACTIVE = 495;
export const DINNERTIME = 540;
export const EVENSTUDY = 600;
export const LEAVESCHOOL = 645;
export const LIGHTOPEN = 645;
export const NIGHT = 675;
export const SHADOWCLOSE = 690;

/** Events that are triggered by taps on the meshes of an effect. */
export const MeshPickEventName = {
    tips01: 'pickUnlockArea',
    tishi: 'pickRecruitTips',
    dianji: 'pickStuBubble',
    money01: 'pickShoMoney',
    findItem: 'pickFindItem',
} as const;

export const WaitStateFlag = { error: -1, moneyErr: -2, beforeErr: -3, pending: 0, success: 1 } as const;

export const BookStateFlag = {
    error: -1,
    moneyErr: -2,
    beforeErr: -3,
    unlocked: -4,
    nonExist: -5,
    pending: 0,
    success: 1,
} as const;

/** Default speed of the light's animations to day and to night, which then take 30 seconds. */
export const DEFAULT_LIGHT_TIME = 5 / 30;
/** Duration of the light's animations at speed 1, in seconds. */
export const INIT_LIGHT_TIME = 5;

export const LIGHT_TYPE = { night: 1, day: 2 } as const;

export const EVENT_TYPE = { stop_class: 1, truant: 2, fight: 3 } as const;

export const SwitchBtn = { Recruit: 1, Store: 2 } as const;
