import { NpcType } from 'app_b/constant/npc_con';
import { ZUSYS } from 'zu_sys/index';
import type { BonBuffer } from 'zu_utils/serialization/bon';
import { arr, Bool, F32, type FieldSpec, json, map, Str, U32, type ValueOf } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';
import { rawByte, Store, saved } from './saved';

const MODULE = 'app_b/ecs/component/npc_store_c';

/** Character types whose indexes are saved, in this order. */
const COUNTED_TYPES = [
    NpcType.stu,
    NpcType.tea,
    NpcType.che,
    NpcType.fin,
    NpcType.dep,
    NpcType.pol,
    NpcType.tru,
    NpcType.rew,
    NpcType.par,
];

/** Whether characters of this type only visit the school, and aren't saved: parents and the sponsor. */
export function isVisitor(type: number): boolean {
    return type === NpcType.par || type === NpcType.rew;
}

/**
 * Characters of the school, by name. Loading a save restores `enrolmentMap`, and fills `needLoadNpcType` with the
 * characters to create. The other fields are filled as these are created.
 */
export class NpcStoreC extends Store {
    @saved(U32) num = 0;
    @saved(map(Str, rawByte)) map = new Map<string, number>();
    /** Indexes in use by type, in ascending order. */
    @saved(map(U32, arr(U32))) npcNum = this.initCalculationNpcNum();
    /** Whether a student has finished enrolling. */
    @saved(map(Str, Bool)) enrolmentMap = new Map<string, boolean>();
    needLoadNpcType = new Map<string, number>();
    @writeNotify state = true;

    setNpcMap(uname: string, type: number) {
        if (isVisitor(type)) return;
        if (type === NpcType.stu && !this.enrolmentMap.has(uname)) this.enrolmentMap.set(uname, false);
        this.map.set(uname, type);
        this.num = this.map.size;
        this.notice();
    }

    /** Removes a character and frees its index. Visitors aren't in `map`, but have indexes too. */
    remove(uname: string, idx: number, type = uname.includes('money') ? NpcType.rew : this.map.get(uname)) {
        this.enrolmentMap.delete(uname);
        if (type === undefined) return;
        const indexes = this.npcNum.get(type) ?? [];
        const at = indexes.indexOf(idx);
        if (at >= 0) indexes.splice(at, 1);
        this.map.delete(uname);
        this.num = this.map.size;
        this.notice();
    }

    setEnrolmentMap(uname: string) {
        if (this.map.has(uname) && this.enrolmentMap.has(uname)) this.enrolmentMap.set(uname, true);
        else if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log(`not npc uname :${uname}`);
    }

    checkEnrolmentMap(uname: string) {
        return this.enrolmentMap.get(uname);
    }

    getNpcMap() {
        return this.map;
    }

    getAllNpcNum() {
        return this.num;
    }

    notice() {
        this.state = !this.state;
    }

    initCalculationNpcNum() {
        return new Map<number, number[]>(COUNTED_TYPES.map((type) => [type, []]));
    }

    override bonDecode(buffer: BonBuffer) {
        const { num, map, npcNum } = this;
        super.bonDecode(buffer);
        this.needLoadNpcType = this.map;
        return Object.assign(this, { num, map, npcNum });
    }
}

/** Saved data of one kind, by character name. Restored characters get their data back. */
abstract class NpcDataStore<T> extends Store {
    protected abstract readonly byName: Map<string, T>;

    get(uname: string) {
        return this.byName.get(uname);
    }

    set(uname: string, value: T) {
        this.byName.set(uname, value);
    }

    delete(uname: string) {
        this.byName.delete(uname);
    }
}

function storeByName<S extends FieldSpec>(form: S) {
    class StoreByName extends NpcDataStore<ValueOf<S>> {
        @saved(map(Str, form)) tempData = new Map<string, ValueOf<S>>();

        get byName() {
            return this.tempData;
        }
    }
    return StoreByName;
}

function recordByName<T>() {
    class RecordByName extends NpcDataStore<T> {
        @saved(map(Str, json<T>())) data = new Map<string, T>();

        get byName() {
            return this.data;
        }
    }
    return RecordByName;
}

export type NpcData = Map<string, unknown>;

export class NpcStoreFreeDataC extends storeByName(json<NpcData>()) {}
export class NpcStoreBehaviorDataC extends storeByName(json<NpcData>()) {}
export class NpcStoreSpecialStateC extends storeByName(json<NpcData>()) {}
export class NpcStorePositionC extends storeByName(arr(F32)) {}
export class NpcStoreMoodC extends storeByName(U32) {}
export class NpcStoreAttrC extends recordByName<NpcData>() {}
export class NpcStoreAchievementC extends recordByName<Map<string, number>>() {}
