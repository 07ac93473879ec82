import { NpcType } from 'app_b/constant/npc_con';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { RefreshRecruitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { RandomC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import type { Rand } from 'zu_utils/math/rand';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

const STAFF = [NpcType.tea, NpcType.che, NpcType.fin];
const CANDIDATES = 3;
/** Game seconds until a list is outdated. The recruitment screen replaces outdated lists when it opens. */
const LIST_LIFETIME = 43200;

interface Candidate {
    id: number;
    weight: number;
    adWeight: number;
}

/** Keeps the lists of the talent market. */
export class SchoolRecruitSys {
    @listenModify(TimelineC)
    @write(RecruitListStoreC)
    updateRecruitList(_event: ModifyEvent, _world: unknown, [{ data: lists }]: [Single<RecruitListStoreC>]) {
        for (const type of STAFF) {
            const left = lists.time.get(type) ?? 0;
            if (left > 0) lists.time.set(type, left - 1);
        }
    }

    @listenModify(RefreshRecruitCmdC)
    @read(RefreshRecruitCmdC, RandomC, [Entity, NpcFreeDataC])
    @write(RecruitListStoreC)
    refreshRecruitList(
        _event: ModifyEvent,
        [{ data: command }, { data: dice }, freeData]: [
            Single<RefreshRecruitCmdC>,
            Single<RandomC>,
            Multi<NpcFreeDataC>,
        ],
        [{ data: lists }]: [Single<RecruitListStoreC>],
    ) {
        const { type = 0, isAd = false } = command.info ?? {};
        const table = getSubjectCfg(type);
        if (!table) return;
        const hired = new Set([...freeData.iter().values()].map((data) => Number(data.getFreeData('cfgId'))));
        const candidates = [...table.values()].filter(({ id }) => !hired.has(id));
        this.weightCalculation(type, candidates, lists, dice.info, isAd);
    }

    /** Draws up to three different candidates, weighted by `adWeight` after an advertisement, otherwise by `weight`. */
    weightCalculation(type: number, table: Iterable<Candidate>, lists: RecruitListStoreC, dice: Rand, isAd: boolean) {
        lists.time.set(type, LIST_LIFETIME);
        const weightOf = (row: Candidate) => (isAd ? row.adWeight : row.weight);
        const rows = [...table].filter((row) => weightOf(row) > 0);
        const total = rows.reduce((sum, row) => sum + weightOf(row), 0);
        const drawn = new Set<number>();
        while (drawn.size < Math.min(CANDIDATES, rows.length)) {
            let left = dice.nextInt(0, total);
            const row = rows.find((candidate) => {
                left -= weightOf(candidate);
                return left < 0;
            });
            if (row) drawn.add(row.id);
        }
        lists.setInfo(type, [...drawn]);
    }
}
