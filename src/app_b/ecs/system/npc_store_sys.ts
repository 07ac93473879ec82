import {
    type Entry,
    NpcAchievementC,
    NpcAttrC,
    NpcFreeDataC,
    NpcMoodC,
    NpcPositionUpdateCmdC,
    NpcTypeC,
} from 'app_b/ecs/component/npc_fun_c';
import {
    isVisitor,
    type NpcData,
    NpcStoreAchievementC,
    NpcStoreAttrC,
    NpcStoreBehaviorDataC,
    NpcStoreFreeDataC,
    NpcStoreMoodC,
    NpcStorePositionC,
    NpcStoreSpecialStateC,
} from 'app_b/ecs/component/npc_store_c';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

type NameSources = [Single<PreferbEntytyIndex>, Multi<NpcTypeC>];

/** Returns the name under which a character is saved; undefined for visitors. */
function nameToSave(eid: number, [{ data: index }, types]: NameSources): string | undefined {
    return isVisitor(types.get(eid)?.ftype ?? 0) ? undefined : index.getUnameByEntry(eid);
}

function updateRecord(record: NpcData | undefined, change: Entry | undefined) {
    if (change) record?.set(change.key, change.value);
}

/** Keeps the saved data of the characters up to date, so that a snapshot can be taken at any time. */
export class NpcStoreSys {
    @listenModify([Entity, NpcFreeDataC])
    @read(PreferbEntytyIndex, [Entity, NpcTypeC], [Entity, NpcFreeDataC])
    @write(NpcStoreFreeDataC, NpcStoreBehaviorDataC, NpcStoreSpecialStateC)
    freeDataUpdate(
        { id, field }: ModifyEvent,
        [index, types, components]: [...NameSources, Multi<NpcFreeDataC>],
        [{ data: free }, { data: behavior }, { data: special }]: [
            Single<NpcStoreFreeDataC>,
            Single<NpcStoreBehaviorDataC>,
            Single<NpcStoreSpecialStateC>,
        ],
    ) {
        const uname = nameToSave(id, [index, types]);
        const data = components.get(id);
        if (!uname || !data) return;
        if (field === '_refreshFreeData') free.set(uname, data.getAllFreeData());
        if (field === '_deleteFreeData') free.delete(uname);
        if (field === '_freeDataState') updateRecord(free.get(uname), data.noticeFreeData());
        if (field === '_behaviorData') updateRecord(behavior.get(uname), data.noticeBehavior());
        if (field === '_specialState') updateRecord(special.get(uname), data.noticeSpecial());
    }

    @listenModify([Entity, NpcPositionUpdateCmdC])
    @read(PreferbEntytyIndex, [Entity, NpcTypeC], [Entity, NpcPositionUpdateCmdC])
    @write(NpcStorePositionC)
    positionUpdate(
        { id }: ModifyEvent,
        [index, types, components]: [...NameSources, Multi<NpcPositionUpdateCmdC>],
        [{ data: store }]: [Single<NpcStorePositionC>],
    ) {
        const uname = nameToSave(id, [index, types]);
        const position = components.get(id)?.getUpdate();
        if (uname && position) store.set(uname, [...position]);
    }

    @listenModify([Entity, NpcMoodC])
    @read(PreferbEntytyIndex, [Entity, NpcTypeC], [Entity, NpcMoodC])
    @write(NpcStoreMoodC)
    moodUpdate(
        { id }: ModifyEvent,
        [index, types, components]: [...NameSources, Multi<NpcMoodC>],
        [{ data: store }]: [Single<NpcStoreMoodC>],
    ) {
        const uname = nameToSave(id, [index, types]);
        const mood = components.get(id)?.getMood();
        if (uname && mood !== undefined) store.set(uname, Math.trunc(mood));
    }

    @listenModify([Entity, NpcAttrC])
    @read(PreferbEntytyIndex, [Entity, NpcAttrC])
    @write(NpcStoreAttrC)
    attrUpdate(
        { id }: ModifyEvent,
        [{ data: index }, components]: [Single<PreferbEntytyIndex>, Multi<NpcAttrC>],
        [{ data: store }]: [Single<NpcStoreAttrC>],
    ) {
        const uname = index.getUnameByEntry(id);
        const attributes = components.get(id)?.getAllAttrInfo();
        if (uname && attributes) store.set(uname, attributes);
    }

    @listenModify([Entity, NpcAchievementC])
    @read(PreferbEntytyIndex, [Entity, NpcAchievementC])
    @write(NpcStoreAchievementC)
    achieveUpdate(
        { id }: ModifyEvent,
        [{ data: index }, components]: [Single<PreferbEntytyIndex>, Multi<NpcAchievementC>],
        [{ data: store }]: [Single<NpcStoreAchievementC>],
    ) {
        const uname = index.getUnameByEntry(id);
        const points = components.get(id)?.getAllInfo();
        if (uname && points) store.set(uname, points);
    }
}
