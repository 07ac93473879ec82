/*
 * Provides characters for tests of queues, and a check that queues, reservations and users agree.
 * A `Walker` is a real entity of the school, but its behaviour tree is replaced by a stub that
 * reports `label`. Tests alternate between running frames and calling `step`, which reads the
 * state set by the queue and decides where to walk or how long to stay. `findFaults` can be run
 * over the world at any point in between.
 */
import { ByUsedC, LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import type { openEmptySchool } from 'app_b/utils/places.fixture';
import { destroyPreCmd, findPlaceOf, loadPreCmd } from 'app_b/utils/school_scene_tool';
import { BehaviorC, type BehaviorTree } from 'zu_common/scene/component/behavior';
import { AreaEventC, MoveC } from 'zu_common/scene/component/common';
import { LocIndexC, NodeLib, PreferbEntytyIndex, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { MoveCmdC, PreferbEntytyDestroyCmdC, SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { Entity, type World } from 'zu_utils/util/ecs';

/**
 * Time for which a walker stays at a facility, 4.8 seconds at 62.5 frames per second.
 */
const USE_FRAMES = 300;

/** Character that goes to a queue, follows its instructions, and then has nothing to do. */
export class Walker {
    readonly id: number;
    readonly uname: string;
    readonly state: BehaviorState;
    readonly data: NpcFreeDataC;
    /** State that the behaviour tree reports. */
    private label: string | undefined;
    /**
     * Frame until which the walker stays at a facility. A 0 means that it is not using one.
     */
    private busyUntil = 0;

    constructor(
        private readonly school: ReturnType<typeof openEmptySchool>,
        idx: number,
        at = [19, 0, 24],
    ) {
        const { world } = school;
        this.uname = `school01$p_mod_student01${idx}`;
        // Has to be filled in before the load command, which creates the character under this
        // name.
        Object.assign(world.single(NpcCreateCmdC).createNpcInitInfo, { idx, uname: this.uname });
        loadPreCmd(world.single(SpriteCmd), 'p_mod_student01', this.uname, [at, [0, 0, 0], [1, 1, 1]]);
        this.id = world.single(PreferbEntytyIndex).getEntryByUname(this.uname)!;
        this.state = world.fetchData(Entity, BehaviorState).get(this.id)!;
        this.data = world.fetchData(Entity, NpcFreeDataC).get(this.id)!;
        // Reads `label` at the time of the call, so later changes are seen without replacing the
        // tree again.
        const tree = { getState: () => this.label, kill() {} };
        world.fetchData(Entity, BehaviorC).get(this.id)!.tree = tree as unknown as BehaviorTree;
    }

    get place() {
        return this.school.world.fetchData(Entity, LocIndexC).get(this.id)!.value;
    }

    /** Walks to a queue, or requests a facility from here. */
    join(lineId: number, onFoot = true) {
        const { world } = this.school;
        const { listenState } = world.fetchData(Entity, LineUpC).get(lineId)!;
        // Set before the walk, because a queue compares the character's state with its own
        // `listenState`.
        this.state.set(listenState);
        if (onFoot) this.walk(world.fetchData(Entity, LocIndexC).get(lineId)!.value, listenState!);
        else this.request(lineId);
    }

    request(lineId: number) {
        // A tree that reports a state counts as occupied and its request would be ignored, so the
        // label is cleared first.
        this.label = undefined;
        this.busyUntil = 0;
        this.school.world.fetchData(Entity, AreaEventC).get(lineId)!.value = { srcId: this.id, enter: true };
    }

    /** Steps onto the cell where characters join a queue, on the way to somewhere else. */
    passBy(lineId: number, state: string) {
        this.state.set(state);
        // Unlike in `request`, the tree reports a state here, which marks the character as busy
        // with something else.
        this.label = state;
        this.school.world.fetchData(Entity, AreaEventC).get(lineId)!.value = { srcId: this.id, enter: true };
    }

    leave() {
        destroyPreCmd(this.school.world.single(PreferbEntytyDestroyCmdC), this.uname);
    }

    /** Runs one step of the behaviour. May be called at any time. */
    step() {
        const { world, frame } = this.school;
        if (world.fetchData(Entity, MoveC).get(this.id)!.isMoving || frame.count < this.busyUntil) return;
        // Remembered before the reset, as it decides below whether a stay has just ended or has
        // yet to begin.
        const wasUsing = this.busyUntil > 0;
        this.busyUntil = 0;
        const state = this.state.get();
        if (state === 'go_lineup') this.walk(this.data.getBehaviorData<number>('currentPoint')!, state);
        else if (state === 'go_using' || state === 'go_playground_horizontal' || state === 'go_diningroom_eat_ok') {
            const target = this.data.getBehaviorData('currentTarget')!;
            const goal = findPlaceOf(target, world.single(NodeLib), world.single(SceneNodeTree));
            // Eating keeps its own label. With `go_using`, arriving at the target lets `ByUsedSys`
            // begin a use there.
            const label = state === 'go_diningroom_eat_ok' ? state : 'go_using';
            // The cases follow each other over several steps: walk to the target, stay there, then
            // give up the state. A stay that begins in frame 1000 ends with the first step from
            // frame 1300 on. A target without a place is used from where the walker stands.
            if (wasUsing) this.state.set(null);
            else if (goal === null || goal === this.place) this.busyUntil = frame.count + USE_FRAMES;
            else this.walk(goal, label);
        } else if (state) this.state.set(null);
    }

    private walk(goal: number, label: string) {
        const { world } = this.school;
        // Set even if the walker is already there, because the label also tells others what it is
        // doing.
        this.label = label;
        this.busyUntil = 0;
        // No movement means no entering event either, so a walker that is already at the goal
        // triggers nothing.
        if (goal === this.place) return;
        world.fetchData(Entity, MoveC).get(this.id)!.arr.length = 0;
        world.fetchData(Entity, MoveCmdC).get(this.id)!.targetLoc = goal;
    }
}

/** Yields faults of queues, such as a facility that is assigned twice, or characters that wait although one is free. */
export function* findFaults(world: World) {
    const facilities = world.fetchData(Entity, ByUsedC);
    const people = world.fetchData(Entity, NpcFreeDataC).iter();
    const index = world.single(PreferbEntytyIndex);
    const holders = new Map<number | undefined, number[]>();
    for (const [id, data] of people) {
        const facility = data.getBehaviorData<number>('byusedId');
        // Collects all characters per facility, so that a double reservation shows up. Those
        // without one are gathered under an empty key, which matches no facility.
        holders.set(facility, [...(holders.get(facility) ?? []), id]);
    }
    for (const [lineId, line] of world.fetchData(Entity, LineUpC).iter()) {
        const name = index.getUnameByEntry(lineId);
        for (const [id, free] of line.byUsedMap) {
            const users = facilities.get(id)?.users.filter((user) => user) ?? [];
            // Counts each character once, whether it has reserved the facility, uses it, or both.
            // With 5 as holder and user this is 1; with 5 as holder and 7 as user it is 2.
            const taken = new Set([...(holders.get(id) ?? []), ...users]).size;
            if (!facilities.get(id)) yield `${name} leads to ${id}, which is gone`;
            // Each facility is expected to serve one character: either free is 1 and nobody has
            // it, or free is 0 and exactly one does.
            if (taken + free !== 1) yield `${index.getUnameByEntry(id)}: ${free} free, ${taken} hold it`;
            if (free && line.users.length > 0) yield `${name}: people wait though ${index.getUnameByEntry(id)} is free`;
        }
        // A Set removes duplicates, so the sizes differ both for a character that no longer exists
        // and for one listed twice. For [4, 4, 9] there are two living characters but three
        // entries.
        const living = new Set(line.users.filter((user) => people.has(user)));
        if (living.size !== line.users.length) yield `${name}: ${line.users} wait, of whom ${[...living]} live`;
    }
}
