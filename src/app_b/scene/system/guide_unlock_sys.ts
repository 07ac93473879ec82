import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { UnlockBreakC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { getGuideUnlockBehaviorCfg, getRestUnlockCfg } from 'app_b/ecs/utils/cfg_tool';
import {
    ClassRoomPriorityListC,
    comfortOf,
    NpcGuideStateC,
    NpcGuideUnlockCmdC,
    NpcSpecialCheckCmdC,
} from 'app_b/scene/component/guide_unlock_c';
import { RandomC } from 'app_b/scene/component/school_c';
import { Entity, listenModify, type ModifyEvent, type Multi, type World } from 'zu_utils/util/ecs';

type Wishers = Map<string, Set<number>>;

const listsFor = (names: string[]): Wishers => new Map(names.map((name) => [name, new Set()]));

/**
 * Students who ask for something that isn't built. At most one student per school or classroom has a given wish, unless
 * the table row of that wish sets `enable`.
 */
export class GuideManage {
    /** Students by wish, for wishes that concern the whole school. */
    readonly normalMap = listsFor(['go_shop', 'go_diningroom_lineup']);
    /** Students by classroom and wish. */
    readonly areaMap = new Map(
        initAreaRoomList().map((room) => [room, listsFor(['go_classroom', 'go_rest', 'go_lockers', 'go_waterdis'])]),
    );
    /** Students without a desk, by classroom. */
    readonly waitMap = listsFor(initAreaRoomList());

    addGuideNpc(behavior: string, eid: number, data: NpcFreeDataC, isOfRoom: boolean) {
        this.find(behavior, data, isOfRoom)?.add(eid);
    }

    find(behavior: string, data: NpcFreeDataC, isOfRoom: boolean) {
        const lists = isOfRoom ? this.areaMap.get(roomOf(data)) : this.normalMap;
        return lists?.get(behavior);
    }

    reset() {
        for (const lists of [this.normalMap, this.waitMap, ...this.areaMap.values()]) {
            for (const list of lists.values()) list.clear();
        }
    }
}

const roomOf = (data: NpcFreeDataC) => data.getFreeData('classRoom') ?? '';
const rowOf = (behavior: string) => getGuideUnlockBehaviorCfg()?.get(behavior);

const LOCK = 'lock';
/** Behaviour state of a student who asks for something. */
const ASKING = 'go_guide_unlock';

/** Lets students ask for missing rooms and facilities. Those who wait for a desk continue once it is built. */
export class GuideUnlockSys {
    private readonly guide = new GuideManage();
    /** Part of the missing object's `uname`, by the student who asks for it. For a desk, it matches no object. */
    private readonly asking = new Map<number, string>();
    declare private world: World;
    declare private freeData: Multi<NpcFreeDataC>;
    declare private states: Multi<BehaviorState>;

    setup(world: World) {
        this.world = world;
        this.freeData = world.fetchData(Entity, NpcFreeDataC);
        this.states = world.fetchData(Entity, BehaviorState);
    }

    // ---- wishes

    @listenModify(NpcGuideUnlockCmdC)
    listenNpcUnlock() {
        const eid = this.world.single(NpcGuideUnlockCmdC).get();
        const data = this.freeData.get(eid);
        const wish = data?.getBehaviorData('checkBefore');
        if (!data || !wish || this.world.single(NewBieStepStorC).isNewbie) return;
        if (wish === 'go_classroom') this.guide.waitMap.get(roomOf(data))?.add(eid);
        const row = rowOf(wish);
        if (!row || !this.checkCondition(wish, data)) return;
        // Everything that the classroom lacked has been built meanwhile.
        if (wish === 'go_rest' && this.filterPriority(roomOf(data)).length === 0) return;
        this.guide.addGuideNpc(wish, eid, data, row.special);
        data.setBehavior('guideImage', this.findImage(wish, data) || null);
        data.setBehavior('checkAfter', row.next || null);
        this.states.get(eid)?.set(ASKING);
        this.asking.set(eid, this.findWanted(row.style.v, data));
    }

    private checkCondition(wish: string, data: NpcFreeDataC): boolean {
        const row = rowOf(wish);
        if (!row || data.getSpecialState('onTask')) return false;
        return row.enable || !this.guide.find(wish, data, row.special)?.size;
    }

    private findImage(wish: string, data: NpcFreeDataC): string | undefined {
        if (wish !== 'go_rest') return rowOf(wish)?.images;
        const [first] = this.world.single(ClassRoomPriorityListC).get(roomOf(data)) ?? [];
        return getRestUnlockCfg()?.get(first)?.images;
    }

    private findWanted(target: string, data: NpcFreeDataC): string {
        if (target.endsWith(LOCK)) return `school01$${target.slice(0, -LOCK.length)}`;
        const room = roomOf(data);
        return comfortOf(room, target || (this.world.single(ClassRoomPriorityListC).get(room)?.[0] ?? ''));
    }

    /** Lets a student who is about to rest ask for a facility that the classroom lacks. */
    @listenModify(NpcSpecialCheckCmdC)
    listenCheckReq() {
        const { id, behavior } = this.world.single(NpcSpecialCheckCmdC).getCheck();
        const data = this.freeData.get(id ?? 0);
        if (!id || !data || behavior !== 'go_rest' || this.world.single(NewBieStepStorC).isNewbie) return;
        const missing = this.filterPriority(roomOf(data));
        if (missing.length === 0 || this.guide.find(behavior, data, true)?.size) return;
        data.setBehavior('checkBefore', behavior);
        this.states.get(id)?.set('go_check_error');
    }

    /** Removes built facilities from the classroom's list of wishes, and returns the rest. */
    private filterPriority(room: string): string[] {
        const priorities = this.world.single(ClassRoomPriorityListC);
        const missing = (priorities.get(room) ?? []).filter((facility) => !this.isBuilt(comfortOf(room, facility)));
        priorities.set(room, missing);
        return missing;
    }

    private isBuilt(wanted: string): boolean {
        const built = this.world.single(DecorationStoreC).getUnlockList();
        return built.some((uname) => uname.includes(wanted));
    }

    // ---- end of a wish

    /** Removes the icon above students who ask for something that has been built, except for a desk. */
    @listenModify(DecorationStoreC)
    fulfilWishes() {
        for (const [eid, wanted] of this.asking) {
            if (this.isBuilt(wanted)) this.world.single(RecoveryPreModelCmdC).setClear(eid, 'eff_tishi');
        }
    }

    /** Drops the wish of a student whose behaviour state has changed, for example when school ends. */
    @listenModify([Entity, BehaviorState])
    changeMind({ id }: ModifyEvent) {
        if (!this.asking.has(id) || this.states.get(id)?.get() === ASKING) return;
        this.asking.delete(id);
        const data = this.freeData.get(id);
        data?.setSpecial('onGuide', false);
        if (data) this.resetList(id, data);
    }

    @listenModify(NpcGuideStateC)
    listenNpcBehavior() {
        const { eid } = this.world.single(NpcGuideStateC);
        const data = this.freeData.get(eid);
        if (data) this.resetList(eid, data);
    }

    @listenModify(UnlockBreakC)
    listenDeskUnlock() {
        const { eid } = this.world.single(UnlockBreakC).get();
        const data = this.freeData.get(eid);
        if (!data) return;
        this.guide.waitMap.get(roomOf(data))?.delete(eid);
        this.states.get(eid)?.set(data.getBehaviorData('checkAfter') ?? null);
        this.resetList(eid, data);
    }

    private resetList(eid: number, data: NpcFreeDataC) {
        const wish = data.getBehaviorData('checkBefore') ?? '';
        this.guide.find(wish, data, rowOf(wish)?.special ?? false)?.delete(eid);
    }

    /**
     * Lets one student per classroom ask for a missing desk each time the school's state changes. When school ends,
     * clears all wishes instead.
     */
    @listenModify(GlobalSchoolState)
    listenSchoolState() {
        if (this.world.single(GlobalSchoolState).get() === 'leave_school') {
            this.guide.reset();
            return;
        }
        for (const waiting of this.guide.waitMap.values()) {
            if (waiting.size === 0) continue;
            const eid = [...waiting][this.world.single(RandomC).luck.nextInt(0, waiting.size - 1)];
            this.freeData.get(eid)?.setBehavior('afterDormancy', 'go_check_error');
        }
    }
}
