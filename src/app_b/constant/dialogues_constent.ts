/** Groups of dialogue lines. Each group has 1000 ids, such as 101000 to 101999. */
export const TidGroup = {
    School: 100000,
    GetFin: 101000,
    MoveTeacher: 102000,
    GetTeach: 103000,
    EnterShcool: 104000,
    RegShcool: 105000,
    EnterClass: 106000,
    BuildClass1: 107000,
    BuildClass2: 108000,
    FollowStu2: 109000,
    CaptureStu: 111000,
    CaptureMoney: 112000,
    WantWatchCan: 113000,
    ForgetBuildCan: 114000,
    GetCooker: 115000,
    SucGetCooker: 116000,
    CookDeskNone: 117000,
    BigMoneyManCome: 118000,
    GiveMoney: 119000,
    FirstEndWords: 120000,
    GoSecDay: 121000,
    ProblemDesc: 130000,
    FoundObj: 131000,
    Thanks: 132000,
    ThanksReward: 133000,
    WarnPrincipal: 134000,
    BuildFlower: 135000,
    flyAd1: 136000,
    flyAd2: 137000,
    flyAd3: 138000,
    flyAd4: 139000,
    library1: 160000,
    library2: 161000,
    library3: 162000,
    library4: 163000,
    library5: 164000,
    library6: 165000,
    library7: 166000,
    library8: 167000,
} as const;

export const DiaEvent = { over: 'over' } as const;

export const TalkerName = { user: '我' } as const;

/** Steps of the first guide that the rules refer to. */
export const NEWBIESTEP = { RUN_TO_CAN: 16 } as const;
