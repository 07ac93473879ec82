import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { floatOperation } from 'app_a/util/tool';
import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { TOTAL_COM_NUM } from 'app_b/cfg/school_level/level.struct';
import { NpcAttrC, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { CurrencyStoreC, DecorationStoreC, KnowledgeC, SchoolLevelC } from 'app_b/ecs/component/school_store_c';
import { getRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import { BuffC } from 'app_b/scene/component/buff_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { getRoomBindStore } from 'app_b/utils/npc_fun_tool';
import {
    getAreaUnlockBeforeCond,
    getRoomPlanLockProcess,
    judgeAreaUnlockCondition,
} from 'app_b/utils/school_decoration_tool';
import { getAllHourlyIncome, getHourlySpend, getRandomIncome } from 'app_b/widget/economy/economy_tool';
import { StatisticsCfg } from 'app_c/cfg/statistics/statistics.struct';
import { getLevels } from 'app_c/level_des/levels';
import { getMaxNum, getStuNum } from 'app_c/student_info/student_info';
import { type Class, type Component, Entity, type Multi } from 'zu_utils/util/ecs';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/statistics/figures': typeof import('app_c/statistics/figures');
    }
}

// Reads the current figures of the school for the statistics screen.

const characters = <C extends Component>(type: Class<C>) => save_con.world.fetchComponent(Entity, type) as Multi<C>;

/** Source of income that the screen leaves out. */
const SHOPPING = '超市购物';

export function readMoney() {
    const economy = save_con.world.single(EconomyC);
    const income = getAllHourlyIncome(economy, save_con.world.single(BuffC));
    const spend = getHourlySpend(economy);
    return {
        income,
        spend,
        totalProfit: floatOperation(income, spend, 'sub'),
        stuProfit: [...getRandomIncome(economy)]
            .filter(([name]) => name !== SHOPPING)
            .map(([name, profit]) => ({ name, profit, txt: '' })),
        stuNum: getStuNum(characters(NpcFreeDataC)),
        stuMax: getMaxNum(save_con.world.single(DecorationStoreC).info),
    };
}

export function readRooms() {
    const decoration = save_con.world.single(DecorationStoreC);
    const currency = save_con.world.single(CurrencyStoreC);
    return [...(getMap(StatisticsCfg)?.values() ?? [])].map((row) => {
        const { lockProcess, attribute } = getRoomPlanLockProcess(row.uname, decoration.info, row.attribute);
        const conditions = getAreaUnlockBeforeCond(getRoomPlanCfg(row.uname, true), decoration, currency);
        return {
            img: row.imgurl,
            name: row.name,
            time: row.time,
            icon: row.attIconName,
            uname: row.uname,
            attr: attribute,
            // Above 100 if more than three quarters of the facilities are built.
            load: floatOperation(lockProcess, 100, 'mul'),
            isUnlock: judgeAreaUnlockCondition(conditions),
        };
    });
}

export type RoomFigures = ReturnType<typeof readRooms>[number];

function readClasses() {
    const [free, types, attributes] = [characters(NpcFreeDataC), characters(NpcTypeC), characters(NpcAttrC)];
    const knowledgeOf = (teacher: number | null) =>
        (teacher !== null && attributes.get(teacher)?.getAttr<number>('know')) || 0;
    return initAreaRoomList().map((room, i) => {
        const { Chinese, Math: maths } = getRoomBindStore(room, free, types);
        return { class: String(i + 1), chinese: knowledgeOf(Chinese), math: knowledgeOf(maths) };
    });
}

export function readResults() {
    const schoolLevel = save_con.world.single(SchoolLevelC).get();
    const levels = getLevels();
    const isHighest = !levels?.has(schoolLevel + 1);
    const next = levels?.get(isHighest ? schoolLevel : schoolLevel + 1);
    const completed = floatOperation(100, save_con.world.single(DecorationStoreC).info.completed, 'mul');
    return {
        schoolLevel,
        isHighest,
        schoolName: levels?.get(schoolLevel)?.nickname ?? '',
        schoolKnow: Math.round(save_con.world.single(KnowledgeC).schoolTotal),
        nextLevelKnow: next?.achievement ?? 0,
        unlockLoad: floatOperation(completed, TOTAL_COM_NUM, 'div', 2),
        nextUnlock: next?.bulidCompletion ?? 0,
        classKnow: readClasses(),
    };
}
