import { NpcType } from 'app_b/constant/npc_con';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { BuffUpdataCmdSingle, CardCmdSingle } from 'app_b/ecs/component/school_cmd_c';
import { LuckDrawStautaSingle } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, LuckDrawInfoSingle } from 'app_b/ecs/component/school_store_c';
import { SpecialNpcC } from 'app_b/scene/component/npc_c';
import { CardInfoSingle, RandomC } from 'app_b/scene/component/school_c';
import { awardMax, awardMin, interval } from 'app_c/cfg/lotteryGeneralReward/LotteryGeneralReward.struct';
import { FrameTime } from 'zu_common/scene/single/global';
import type { Rand } from 'zu_utils/math/rand';
import type { World } from 'zu_utils/util/ecs';
import { getCardCfg, getCardLevelCfg, getLotteryGeneralRewardConfigCfg, getLotteryRewardConfigCfg } from './logic_util';

const COINS = 1;
/** `aid` of a draw without a prize. */
const BLANK = 2;
/** The `aid` of a card prize is `FIRST_CARD` plus ten times the number of the card. */
const FIRST_CARD = 10_000;

/** Frames until the next draw: ten game seconds. */
const COOLDOWN_FRAMES = 625;

/** `cardType` of character cards. */
const CHARACTER_CARD = 1;
const NEWCOMERS: Record<number, [behavior: string, type: number]> = {
    1020: ['go_processing_jobs', NpcType.dep],
    1030: ['go_teaOff', NpcType.pol],
};

/** Returns the number of the card that the `aid` of a prize stands for. */
export const getRealCardId = (awardId: number) => Math.floor((awardId - FIRST_CARD) / 10);

function drawPrize(dice: Rand, rows: ReturnType<typeof getLotteryRewardConfigCfg>) {
    const total = [...rows.values()].reduce((sum, { rate }) => sum + rate, 0);
    let left = dice.nextInt(0, total);
    for (const { aid, min, max, rate } of rows.values()) {
        left -= rate;
        if (left <= 0) return { aid, num: dice.nextInt(min, max) };
    }
    return undefined;
}

/** Draws the prizes of the wishing pool and hands them out. */
export function drawPrizes(world: World) {
    const draws = world.single(LuckDrawInfoSingle);
    const { frequency, free, num } = draws.info;
    const rows = frequency % interval === 1 ? getLotteryGeneralRewardConfigCfg() : getLotteryRewardConfigCfg();
    const dice = world.single(RandomC).info;
    const prizes = Array.from({ length: dice.nextInt(awardMin, awardMax) }, () => drawPrize(dice, rows) ?? []).flat();
    for (const prize of prizes) {
        if (prize.aid === COINS) world.single(CurrencyStoreC).changeMoney(prize.num);
        else if (prize.aid !== BLANK) world.single(CardCmdSingle).info = prize;
    }
    const timer = world.single(FrameTime).count + COOLDOWN_FRAMES;
    draws.info = { ...draws.info, frequency: frequency + 1, free: free + 1, num: num + 1, timer };
    world.single(LuckDrawStautaSingle).info = { state: 0, data: { info: prizes } };
}

/** Puts pieces of a card into the album. */
export function addCard(world: World) {
    const prize = world.single(CardCmdSingle).info;
    if (!prize) return;
    const id = getRealCardId(prize.aid);
    const guests = world.single(SpecialNpcC);
    if (getCardCfg(id)?.cardType === CHARACTER_CARD && !guests.getSpecialNpc(id)) {
        if (NEWCOMERS[id]) world.single(NpcCreateCmdC).createNpc(...NEWCOMERS[id]);
        guests.setSpecialNpc(id, true);
    }
    const album = world.single(CardInfoSingle);
    const num = (album.getCardInfo().get(id)?.num ?? 0) + prize.num;
    const passed = [...getCardLevelCfg().values()].filter(({ upgrade }) => num >= upgrade).pop();
    album.setCardInfo(id, { num, level: (passed?.id ?? 0) + 1 });
    world.single(BuffUpdataCmdSingle).info = id;
}
