import { getMap, type Rows } from 'app_a/util/cfg_map';
import { school_levelCfg, TOTAL_COM_NUM } from 'app_b/cfg/school_level/level.struct';
import { DecorationStoreC, KnowledgeC, SchoolLevelC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { levelSubsidy } from 'app_b/widget/economy/economy_tool';
import { listenModify, type ModifyEvent, read, type Single, write } from 'zu_utils/util/ecs';

type Reads = [Single<KnowledgeC>, Single<DecorationStoreC>];
type Writes = [Single<SchoolLevelC>, Single<EconomyC>];

/** The school rises with what its students have learned and with what is built. */
export class LevelSys {
    private rows: Rows<school_levelCfg> = new Map();

    setup() {
        this.rows = getMap(school_levelCfg) ?? this.rows;
    }

    @listenModify(KnowledgeC)
    @read(KnowledgeC, DecorationStoreC)
    @write(SchoolLevelC, EconomyC)
    listenKnowledge(_event: ModifyEvent, reads: Reads, writes: Writes) {
        this.calculateLevel(reads, writes);
    }

    @listenModify(DecorationStoreC)
    @read(KnowledgeC, DecorationStoreC)
    @write(SchoolLevelC, EconomyC)
    listenUnlock(_event: ModifyEvent, reads: Reads, writes: Writes) {
        this.calculateLevel(reads, writes);
    }

    private calculateLevel(
        [{ data: knowledge }, { data: decoration }]: Reads,
        [{ data: school }, { data: economy }]: Writes,
    ) {
        const completion = (100 * decoration.info.completed) / TOTAL_COM_NUM;
        let level = 0;
        for (const [id, { achievement, bulidCompletion }] of this.rows) {
            if (achievement >= knowledge.schoolTotal || bulidCompletion >= completion) break;
            level = id;
        }
        const before = school.get();
        if (level === 0 || level === before) return;
        school.updateLevel(level);
        economy.economyInfoUpdata(levelSubsidy(level) - levelSubsidy(before), true, 'schSubsidy');
    }
}
