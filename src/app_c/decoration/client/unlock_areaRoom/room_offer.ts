import type { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { BeforeCondType } from 'app_b/constant/decoration_con';
import type { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import {
    getAreaUnlockBeforeCond,
    getAreaUnlockPostposition,
    judgeAreaUnlockCondition,
} from 'app_b/utils/school_decoration_tool';

export interface OfferLine {
    img: string;
    txt: string;
    /** Whether this requirement isn't met yet. */
    isMissing?: boolean;
}

export interface RoomOffer {
    title: string;
    des: string;
    photo: string;
    isUnlock: boolean;
    needmoney: number;
    add: OfferLine[];
    req: OfferLine[];
}

/** Returns what a room gives and what it requires. */
export function offerOf(
    plan: RoomPlanCfg,
    decoration: DecorationStoreC,
    currency: CurrencyStoreC,
    isBarred: boolean,
): RoomOffer {
    const conditions = getAreaUnlockBeforeCond(plan, decoration, currency);
    const before = conditions.get(BeforeCondType.room);
    const req: OfferLine[] = [{ img: 'zytb_time_tb', txt: `${getAreaUnlockPostposition(plan)}秒` }];
    if (before) {
        const txt = getRoomPlanCfg(before.value as string, true)?.title ?? '';
        req.push({ img: 'office_icon_office', txt, isMissing: !before.can });
    }
    return {
        title: plan.title,
        des: plan.des,
        photo: plan.uname.replace('school01$', 'room_'),
        isUnlock: !isBarred && judgeAreaUnlockCondition(conditions),
        needmoney: Number(conditions.get(BeforeCondType.gold)?.value ?? 0),
        add: [{ img: 'office_icon_clean', txt: plan.addQuality }],
        req,
    };
}
