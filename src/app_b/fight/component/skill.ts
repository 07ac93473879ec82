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
        /** How many targets a skill takes that doesn't say it itself. */
        public target2 = 0,
    ) {}
}

/** A skill row may have a cooldown in milliseconds. */
type SkillRow = SkillModel & { cooldown?: number };

/** A skill as one fighter has it. */
export class Skill extends FromRow<SkillRow> {
    /** The frame before which it is cooling down. */
    nextTime = 0;
    /** How often it may still be cast. */
    castConditionMax: number;

    constructor(row: SkillRow) {
        super(row);
        this.castConditionMax = row.castConditionMax || UNLIMITED;
    }
}

/** A cast that waits for its frame. */
export class UseSkill {
    constructor(
        public skill: Skill,
        public targets: number[],
        public nextTime: number,
    ) {}
}

/** The skill commands of a fighter that are still to be followed. */
export class SkillCmdC extends Component {
    arr: SkillCmd[] = [];

    /** The last command. Writing appends one. */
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

/** The cast that a fighter is at. */
export class CastStateC extends Component {
    skill: Skill | undefined = undefined;
    targets: number[] = [];
    @writeNotify actionTarget: { action: SkillCastState; target: number } = { action: SkillCastState.none, target: 0 };
}

/** The cast that reaches a fighter. */
export class BeCastStateC extends Component {
    skill: Skill | undefined = undefined;
    fighter = 0;
    @writeNotify action: SkillCastState = SkillCastState.none;
}

export class DelaySkillsC extends Component {
    heap = new Heap<UseSkill>(nextTimeCmp);
    private last: UseSkill | undefined = undefined;

    /** The last cast that was added. Writing adds one. */
    @writeNotify
    get useSkill(): UseSkill | undefined {
        return this.last;
    }

    set useSkill(cast: UseSkill) {
        this.heap.insert(cast);
        this.last = cast;
    }
}
