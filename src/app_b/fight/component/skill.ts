import type { SkillModel } from 'app_b/fight/xls/skill/skill.struct';
import { nextTimeCmp } from 'zu_common/scene/component/common';
import { Component, writeNotify } from 'zu_utils/util/ecs';
import { Heap } from 'zu_utils/util/heap';
import { FromRow } from './row';
import { type ActionState, SkillAttrKey, SkillCastState } from './skill_con';

const UNLIMITED = -1;

export class SkillCmd {
    constructor(
        public skillId: number,
        public target1 = 0,
        /** Number of targets, for skills whose row doesn't define it. */
        public target2 = 0,
    ) {}
}

/** Row with an optional cooldown in simulated milliseconds. */
type SkillRow = SkillModel & { cooldown?: number };

/** Skill of a fighter. */
export class Skill extends FromRow<SkillRow> {
    /** Frame at which the cooldown ends. */
    nextTime = 0;
    /** Remaining number of casts, or `UNLIMITED`. */
    castConditionMax: number;

    constructor(row: SkillRow) {
        super(row);
        this.castConditionMax = row.castConditionMax || UNLIMITED;
    }
}

/** Cast that is performed at frame `nextTime`. */
export class UseSkill {
    constructor(
        public skill: Skill,
        public targets: number[],
        public nextTime: number,
    ) {}
}

/** Pending skill commands of a fighter. */
export class SkillCmdC extends Component {
    arr: SkillCmd[] = [];

    /** Last pending command. Writing appends one. */
    @writeNotify
    get value(): SkillCmd | undefined {
        return this.arr[this.arr.length - 1];
    }

    set value(command: SkillCmd) {
        this.arr.push(command);
    }
}

export class SkillLibC extends Component {
    map = new Map<number, Skill>();

    add(skill: Skill) {
        this.map.set(skill.id, skill);
    }

    getSkill(id: number) {
        return this.map.get(id);
    }

    remove(id: number) {
        this.map.delete(id);
    }

    getCastSkill(state: ActionState): number[] {
        return [...this.map.values()]
            .filter((skill) => skill.get(SkillAttrKey.skillCastPriority) === state)
            .map((skill) => skill.id);
    }
}

/** Last cast of a fighter. The action is "none" when the cast is over. */
export class CastStateC extends Component {
    skill: Skill | undefined = undefined;
    targets: number[] = [];
    @writeNotify actionTarget: { action: SkillCastState; target: number } = { action: SkillCastState.none, target: 0 };
}

/** Last cast that had the fighter as a target. The action is "none" once the cast has hit or missed the fighter. */
export class BeCastStateC extends Component {
    skill: Skill | undefined = undefined;
    fighter = 0;
    @writeNotify action: SkillCastState = SkillCastState.none;
}

export class DelaySkillsC extends Component {
    heap = new Heap<UseSkill>(nextTimeCmp);
    private last: UseSkill | undefined = undefined;

    /** Last cast that was added. Writing adds one. */
    @writeNotify
    get useSkill(): UseSkill | undefined {
        return this.last;
    }

    set useSkill(cast: UseSkill) {
        this.heap.insert(cast);
        this.last = cast;
    }
}
