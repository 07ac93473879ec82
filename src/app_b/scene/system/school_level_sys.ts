import { getMap, type Rows } from 'app_a/util/cfg_map';
import { school_levelCfg, TOTAL_COM_NUM } from 'app_b/cfg/school_level/level.struct';
import { DecorationStoreC, KnowledgeC, SchoolLevelC } from 'app_b/ecs/component/school_store_c';
import { listenModify, type ModifyEvent, read, type Single, write } from 'zu_utils/util/ecs';

type Reads = [Single<KnowledgeC>, Single<DecorationStoreC>];
type Writes = [Single<SchoolLevelC>];

/** Sets the school's level by its highest knowledge so far and by how much is built. */
export class LevelSys {
    private rows: Rows<school_levelCfg> = new Map();

    setup() {
        this.rows = getMap(school_levelCfg) ?? this.rows;
    }

    @listenModify(KnowledgeC)
    @read(KnowledgeC, DecorationStoreC)
    @write(SchoolLevelC)
    listenKnowledge(_event: ModifyEvent, reads: Reads, writes: Writes) {
        this.calculateLevel(reads, writes);
    }

    @listenModify(DecorationStoreC)
    @read(KnowledgeC, DecorationStoreC)
    @write(SchoolLevelC)
    listenUnlock(_event: ModifyEvent, reads: Reads, writes: Writes) {
        this.calculateLevel(reads, writes);
    }

    private calculateLevel([{ data: knowledge }, { data: decoration }]: Reads, [{ data: school }]: Writes) {
        const completion = (100 * decoration.info.completed) / TOTAL_COM_NUM;
        let level = 0;
        for (const [id, { achievement, bulidCompletion }] of this.rows) {
            if (achievement >= knowledge.schoolTotal || bulidCompletion >= completion) break;
            level = id;
        }
        if (level !== 0 && level !== school.get()) school.updateLevel(level);
    }
}
