import { getMap } from 'app_a/util/cfg_map';
import { behavior_conversion_cfg } from 'app_b/cfg/behavior_conversion/behavior_conversion.struct';
import { school_state_conversion_cfg } from 'app_b/cfg/school_state_conversion/schoolState_conversion.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { tempDataLibs } from 'app_b/utils/data_optimize';
import { writeNotify } from 'zu_utils/util/ecs';

/** Term, day of the term and second of the day, each counted from 1. */
export class TimeProcessInfo {
    ter = 1;
    day = 1;
    sec = 218;
}

/** Configured state `v` that characters of type `k` can take. */
export interface StateConversion {
    k: number;
    v: string;
}

type Relations = Map<string, string | null>;

/** The school's time, and what each kind of character does in each state of the school. */
export class TimelineC {
    schoolTimeInfo = new TimeProcessInfo();
    schoolState = groupStates();
    allRelation = relateBehaviors();
    @writeNotify _state = false;

    getNpcStateList(schoolState: string, npcType: number): StateConversion[] {
        return this.schoolState.get(schoolState)?.get(npcType) ?? [];
    }

    getBehaviorState(npcType: number, cfgState: string): string | null {
        return this.allRelation.get(npcType)?.get(cfgState) ?? null;
    }

    /** Sets the time and notifies listeners. An argument of 0 leaves its part of the time unchanged. */
    updateTime(sec: number, day: number, ter: number) {
        const time = this.schoolTimeInfo;
        if (sec) time.sec = sec;
        if (day) time.day = day;
        if (ter) time.ter = ter;
        this._state = !this._state;
    }
}

function groupStates(): Map<string, Map<number, StateConversion[]>> {
    const rows = getMap(school_state_conversion_cfg)?.values() ?? [];
    return new Map(
        [...rows].map((row) => [row.schoolState, tempDataLibs.loadMultiple(row.npcState, 'k', `_${row.schoolState}`)]),
    );
}

function relateBehaviors(): Map<number, Relations> {
    const relations = new Map<number, Relations>();
    for (const { npcType, cfgState, behaviorState } of getMap(behavior_conversion_cfg)?.values() ?? []) {
        const own = relations.get(npcType) ?? new Map();
        relations.set(npcType, own.set(cfgState, behaviorState === 'null' ? null : behaviorState));
    }
    // States that apply to all characters override those of a single type.
    const common = relations.get(NpcType.god) ?? new Map();
    relations.delete(NpcType.god);
    for (const own of relations.values()) for (const [cfgState, behavior] of common) own.set(cfgState, behavior);
    return relations.set(NpcType.rew, new Map([['leaveSchool', 'go_schoolgate']]));
}
