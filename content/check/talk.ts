import { Dialogues } from 'app_b/cfg/school_dialogues/dialogues.struct';
import { Library } from 'app_b/cfg/school_dialogues/library.struct';
import { Principal } from 'app_b/cfg/school_dialogues/principal.struct';
import { Signup } from 'app_b/cfg/school_dialogues/signup.struct';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import type { Check } from './school';

/** What a line can make happen, and whether the talk's screen goes away with it. */
const actions: Record<string, boolean> = {
    goMoveFin: true,
    goGetFin: true,
    goAopTea: true,
    goEnterShcool: true,
    goRegShcool: true,
    goEnterClass: true,
    goBuildFacilities1: true,
    goBuildFacilities2: true,
    goBuildFacilities3: true,
    goBuildFacilities4: false,
    goBuildWater: false,
    goGetReward: false,
    goGetReward1: false,
    goGetReward2: false,
    goOffice: true,
    goGetTeacher: true,
    goWatchCooking: true,
    goBuildKitchen: true,
    goFollowStu2: true,
    goSchoolGate: true,
    goClickMoneyNpc: true,
    goSkipNight: true,
    goTimelineShow: true,
    goCloseTimeshow: true,
    goUnlockCan: false,
    goFollowStu2ToCan: true,
    goClickBubble: true,
    goClickBubble2: true,
    goLookTable: false,
    goBuildTable: false,
    goShowEat: true,
    goCloseNewbie: true,
    goClickPrincipal: true,
    goClickBlank: true,
    goGetEnergy: true,
    goClickFlower: true,
    goClickFlyAd: true,
    goStartDialog: false,
    goFolllowParent: true,
    goClickMidEaxm: true,
    goIntroRate: true,
    goShowMath: true,
    goShowChinese: true,
    goGetMathTea: true,
    goEaxm: true,
    goSkip: true,
    goLibrary: true,
    goStuMoveToLibrary: true,
    goBookIcon: true,
    goBookDetail: true,
    goBookCollect: true,
    goShowStuBorrowBook: true,
    libraryOver: true,
    newbieOver: false,
    over: true,
};

const portraits = ['kaixin', 'weixiao', 'zhengchang', 'shengqi'];

/** Talks that rules open by number, beside those with a name. */
const unnamed = [122, 123, 125, 126, 127, 128, 150, 151, 152, 153, 154, 155, 156, 157, 158, 159].map((n) => n * 1000);

export const talksLeadOn: Check = function* (school) {
    const tables = { Dialogues, Principal, Signup, Library };
    for (const [name, type] of Object.entries(tables)) {
        const lines = school.rowsOf(type);
        for (const group of [...Object.values(TidGroup), ...unnamed]) {
            const talk = lines.filter(({ tid }) => Math.floor(tid / 1000) * 1000 === group);
            const spoken = talk.filter(({ content }) => content);
            if (spoken.length === 0) {
                yield `${name}: the talk ${group} has no words, so a guide would show an empty box`;
                continue;
            }
            if (spoken.length === talk.length) continue;
            const last = spoken[spoken.length - 1]!;
            if (!actions[last.event]) {
                yield `${name} ${last.tid}: silent lines follow, so its event must take the screen away; "${last.event}" doesn't`;
            }
            if (spoken.length < 2 || spoken[0]!.event) {
                yield `${name} ${group}: before silent lines there must be two spoken ones, the first without an event`;
            }
        }
        for (const { tid, mood, event } of lines) {
            if (event && !(event in actions))
                yield `${name} ${tid}: there is no step "${event}"; the guide would end here`;
            if (!portraits.includes(mood))
                yield `${name} ${tid}: the secretary has no face "${mood}"; it has ${portraits.join(', ')}`;
        }
    }
};
