import { type BehaviorNodeCfg, type BehaviorTree, DoActionNode, type NodeParent, type Result } from './behavior';

/** Log of the test actions: those that were entered or aborted, in order. */
export const done: string[] = [];
/** Side effects of the test actions: "x" runs when the action "x" is entered, "x woken" when an event wakes it. */
export const sideEffects: Record<string, (tree: BehaviorTree) => void> = {};

type Answer = boolean | { wait: number; end: boolean };

/** Test action. Uses its `answers` in order, one each time it is entered, and then repeats the last one. */
export class SayNode extends DoActionNode {
    declare answers: Answer[];
    declare keys: Set<string> | undefined;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.id = tree.allocId(this);
        this.answers = cfg.answers ?? [true];
        this.keys = cfg.keys && new Set(cfg.keys);
        await super.init(tree, parent, cfg);
    }

    override enter1(tree: BehaviorTree): Result {
        const turn = (tree.args[this.id - 1]?.turn ?? -1) + 1;
        const answer = this.answers[Math.min(turn, this.answers.length - 1)];
        done.push(this.name ?? '');
        sideEffects[this.name ?? '']?.(tree);
        const wait = typeof answer === 'object' ? answer : undefined;
        tree.args[this.id - 1] = { turn, until: tree.frame.data.curTime + (wait?.wait ?? 0), end: wait?.end };
        return wait ? undefined : (answer as boolean);
    }

    override waitNextTime(tree: BehaviorTree) {
        return tree.args[this.id - 1].until;
    }

    override waitEvent() {
        return this.keys;
    }

    override timeEnter1(tree: BehaviorTree, _time: number, condition: boolean): Result {
        return condition && tree.args[this.id - 1].end;
    }

    override eventEnter1(tree: BehaviorTree, _key: string, _event: object, _type: number, condition: boolean): Result {
        sideEffects[`${this.name} woken`]?.(tree);
        return condition;
    }

    override abort() {
        done.push(`${this.name} aborted`);
        return true;
    }
}
