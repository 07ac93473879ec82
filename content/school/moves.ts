import { getMap } from 'app_a/util/cfg_map';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { AppointStateFlag } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, MarketMoneyC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { getSubjectCfg, initLibraryBooks } from 'app_b/ecs/utils/cfg_tool';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { getTaskCfg } from 'app_c/ecs/system/logic_util';
import type { World } from 'zu_utils/util/ecs';
import { Office } from './office';

/** Code of a command that returns nothing or false. */
const NO_ANSWER = 0;
const REFUSALS = [NO_ANSWER, -1, -2, -3, -4, -5, -6, -7];
const STAFF = [NpcType.tea, NpcType.che, NpcType.fin];

interface Move {
    /** Money that the command costs if it succeeds, negative if it earns money. Missing if the result is random. */
    price?: number;
    /** Codes by which the game refuses the command. */
    refusals?: number[];
    run: () => unknown;
}

const pick = <T>(list: Iterable<T>, n: number): T => {
    const all = [...list];
    return all[n % all.length]!;
};

const coins = (entries: readonly { k: number; v: number | string }[] = []) =>
    Number(entries.find(({ k }) => k === 1)?.v ?? 0);

/** Commands of a player, including senseless ones. The numbers `a` and `b` choose the arguments. */
const moves: Record<string, (world: World, office: Office, a: number, b: number) => Move> = {
    room(_world, office, a) {
        const plan = pick(getMap(RoomPlanCfg)!.values(), a);
        return { price: coins(plan.deblocking), run: () => office.buildRoom(plan.uname) };
    },
    facility(_world, office, a) {
        const { uname } = pick(getMap(FacilitiesCfg)!.values(), a);
        return { price: coins(office.nextLevel(uname)?.condition), run: () => office.buyFacility(uname) };
    },
    hire(_world, office, a, b) {
        const type = pick(STAFF, a);
        const { id, needMoney } = pick(getSubjectCfg(type)!.values(), b);
        return { price: needMoney, run: () => office.hire(type, id) };
    },
    dismiss(world, office, a, b) {
        const roster = [...world.single(NpcStoreC).getNpcMap()];
        const staff = roster.filter(([, type]) => type === pick(STAFF, a)).map(([uname]) => uname);
        return { price: 0, run: () => office.dismiss(pick([...staff, 'school01$nobody1'], b)) };
    },
    appoint: (_world, office, a, b) => ({
        price: 0,
        refusals: [NO_ANSWER, AppointStateFlag.appointErr],
        run: () => office.appoint(1 + (a % 7), pick(['Chinese', 'Math', 'Master'], a), 1 + (b % 13), b % 4 > 0),
    }),
    master: (_world, office, a, b) => ({
        price: 0,
        refusals: [NO_ANSWER],
        run: () => office.appointMaster(1 + (a % 13), b % 4 > 0),
    }),
    candidates: (_world, office, a) => ({ price: 0, refusals: [], run: () => office.seeCandidates(pick(STAFF, a)) }),
    book(_world, office, a) {
        const { id, collect_price } = pick([...initLibraryBooks().values(), { id: 7, collect_price: 0 }], a);
        return { price: collect_price, run: () => office.buyBook(id) };
    },
    task(world, office, a) {
        const id = world.single(TaskStoreC).getCurrentTask() + (a % 5 === 0 ? 1 : 0);
        // -3 isn't a refusal: it is the answer to the last task.
        return { price: -coins(getTaskCfg(id)?.awards), refusals: [-1, -2], run: () => office.claimTask(id) };
    },
    till: (world, office) => ({
        price: -world.single(MarketMoneyC).colletMoney,
        refusals: [],
        run: () => office.emptyTill(),
    }),
    gift: (_world, office, a) => ({ price: -(a % 30_000), refusals: [], run: () => office.acceptGift(a % 30_000) }),
    wish: (_world, office) => ({ refusals: [], run: () => office.wish() }),
    flyer: (_world, office) => ({ price: 0, refusals: [NO_ANSWER], run: () => office.giveFlyer() }),
};

export const moveNames = Object.keys(moves);

/** Runs a command. Returns its code, whether it was carried out, and whether the money changed by the right amount. */
export function play(world: World, name: string, a: number, b: number) {
    const currency = world.single(CurrencyStoreC);
    const before = currency.hasCurrency();
    const { price, refusals = REFUSALS, run } = moves[name]!(world, new Office(world), a, b);
    const code = Number(run() ?? NO_ANSWER);
    const isDone = !refusals.includes(code);
    const paid = before - currency.hasCurrency();
    return { code, isDone, isPaid: price === undefined || paid === (isDone ? price : 0) };
}
