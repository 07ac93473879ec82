import { Dialogues } from 'app_b/cfg/school_dialogues/dialogues.struct';
import { Library } from 'app_b/cfg/school_dialogues/library.struct';
import { Principal } from 'app_b/cfg/school_dialogues/principal.struct';
import { Signup } from 'app_b/cfg/school_dialogues/signup.struct';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import type { Check } from './school';

/** Steps of the guides that a line of dialogue can start. */
const actions = [
    'goMoveFin',
    'goGetFin',
    'goAopTea',
    'goEnterShcool',
    'goRegShcool',
    'goEnterClass',
    'goBuildFacilities1',
    'goBuildFacilities2',
    'goBuildFacilities3',
    'goBuildFacilities4',
    'goBuildWater',
    'goGetReward',
    'goGetReward1',
    'goGetReward2',
    'goOffice',
    'goGetTeacher',
    'goWatchCooking',
    'goBuildKitchen',
    'goFollowStu2',
    'goSchoolGate',
    'goClickMoneyNpc',
    'goSkipNight',
    'goTimelineShow',
    'goCloseTimeshow',
    'goUnlockCan',
    'goFollowStu2ToCan',
    'goClickBubble',
    'goClickBubble2',
    'goLookTable',
    'goBuildTable',
    'goShowEat',
    'goCloseNewbie',
    'goClickPrincipal',
    'goClickBlank',
    'goGetEnergy',
    'goClickFlower',
    'goClickFlyAd',
    'goStartDialog',
    'goFolllowParent',
    'goClickMidEaxm',
    'goIntroRate',
    'goShowMath',
    'goShowChinese',
    'goGetMathTea',
    'goEaxm',
    'goSkip',
    'goLibrary',
    'goStuMoveToLibrary',
    'goBookIcon',
    'goBookDetail',
    'goBookCollect',
    'goShowStuBorrowBook',
    'libraryOver',
    'newbieOver',
    'over',
];

const portraits = ['kaixin', 'weixiao', 'zhengchang', 'shengqi'];

/** Dialogues that the code opens by number, in addition to those in `TidGroup`. */
const unnamed = [122, 123, 125, 126, 127, 128, 150, 151, 152, 153, 154, 155, 156, 157, 158, 159].map((n) => n * 1000);

export const dialoguesAreComplete: Check = function* (school) {
    const tables = { Dialogues, Principal, Signup, Library };
    for (const [name, type] of Object.entries(tables)) {
        const lines = school.rowsOf(type);
        for (const group of [...Object.values(TidGroup), ...unnamed]) {
            if (!lines.some(({ tid }) => Math.floor(tid / 1000) * 1000 === group))
                yield `${name}: the dialogue ${group} is missing, so a guide would show an empty box`;
        }
        for (const { tid, mood, content, event } of lines) {
            if (!content) yield `${name} ${tid}: the text is empty, so a guide would show an empty box`;
            if (event && !actions.includes(event))
                yield `${name} ${tid}: there is no step "${event}"; the guide would stop here`;
            if (!portraits.includes(mood))
                yield `${name} ${tid}: the secretary has no face "${mood}"; it has ${portraits.join(', ')}`;
        }
    }
};
