import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { initLibraryBooks } from 'app_b/ecs/utils/cfg_tool';
import { arr, Bool, json, map, Str, U32 } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';
import { Store, saved } from './saved';

const RECRUIT_LIST_SECONDS = 43200;

function perClassroom<T>(make: () => T): Map<string, T> {
    return new Map(initAreaRoomList().map((room) => [room, make()]));
}

/**
 * Candidates in the talent market by type of staff, and the game seconds until each list expires. An expired list is
 * drawn again when the player opens the recruitment screen.
 */
export class RecruitListStoreC extends Store {
    @saved(map(U32, arr(U32)))
    info = new Map<number, number[]>([
        [NpcType.tea, [92001, 93012, 92002]],
        [NpcType.che, [72001, 72002, 72003]],
        [NpcType.fin, [83001, 82001, 82002]],
    ]);
    @saved(map(U32, U32))
    time = new Map<number, number>([
        [NpcType.tea, RECRUIT_LIST_SECONDS],
        [NpcType.che, RECRUIT_LIST_SECONDS],
        [NpcType.fin, RECRUIT_LIST_SECONDS],
    ]);
    @writeNotify state = false;

    setInfo(type: number, ids: number[]) {
        this.info.set(type, ids);
        this.state = !this.state;
    }
}

/** Numbers (`NpcIdxC`) of the teachers in the posts of a classroom; null for a vacant post. */
export interface ClassroomPosts {
    Chinese: number | null;
    Math: number | null;
    Master: number | null;
}

export class ClassroomBindStoreC extends Store {
    @saved(map(Str, json<ClassroomPosts>()))
    dirty = perClassroom<ClassroomPosts>(() => ({ Chinese: null, Math: null, Master: null }));
    @writeNotify state = false;
    @writeNotify listenInfo: { room: string | null; idx: number | null } = { room: null, idx: null };

    get(room: string) {
        return this.dirty.get(room);
    }

    set(room: string, post: keyof ClassroomPosts, idx: number | null) {
        const posts = this.dirty.get(room);
        if (!posts) return;
        posts[post] = idx;
        this.state = !this.state;
        this.listenInfo = { room, idx };
    }
}

/**
 * Event names of the active skills: `skillMap` has those of class masters by room, `otherSkillMap` those of other
 * staff by the id of their first skill.
 */
export class SchoolSkillC extends Store {
    @saved(map(Str, arr(Str))) skillMap = new Map<string, string[]>();
    @saved(map(U32, arr(Str))) otherSkillMap = new Map<number, string[]>();
    @writeNotify state = false;

    setSkill(room: string, names: string[]) {
        this.skillMap.set(room, names);
    }

    getSkill() {
        return this.skillMap;
    }

    removeSkill(room: string) {
        return this.skillMap.delete(room);
    }

    releaseSkill(room: string) {
        return this.skillMap.get(room);
    }

    setOtherSkill(id: number, names: string[]) {
        this.otherSkillMap.set(id, names);
        this.state = !this.state;
    }

    getOtherSkill(id: number) {
        return this.otherSkillMap.get(id);
    }
}

/** How many times in a row each student has studied without a teacher. */
export class StopClassInfoC extends Store {
    @saved(map(Str, U32)) classHoursMap = new Map<string, number>();
    @writeNotify uname: string | null = null;

    setMap(uname: string, count = true) {
        this.classHoursMap.set(uname, count ? (this.classHoursMap.get(uname) ?? 0) + 1 : 0);
        this.uname = uname;
    }

    resetMap(uname: string) {
        this.classHoursMap.set(uname, 0);
    }

    getMap() {
        return this.classHoursMap;
    }

    getUname() {
        return this.uname;
    }

    delete(uname: string) {
        this.classHoursMap.delete(uname);
    }
}

type ClassState = 'stop_class' | null;

/** Strikes by classroom. `stuMap` holds the student who got the label of the classroom's last strike. */
export class ClassStateC extends Store {
    @saved(map(Str, json<ClassState>())) classMap = perClassroom<ClassState>(() => null);
    @saved(map(Str, Str)) stuMap = new Map<string, string>();
    @writeNotify info: { room: string | null; state: ClassState } = { room: null, state: null };
    /** Classrooms whose strikes were ended by the last reset. */
    @writeNotify roomList: string[] = [];

    getClassMap(): Map<string, ClassState>;
    getClassMap(room: string): ClassState | undefined;
    getClassMap(room?: string) {
        return room ? this.classMap.get(room) : this.classMap;
    }

    setClassMap(room: string, state: ClassState) {
        if (!this.classMap.has(room)) return;
        this.classMap.set(room, state);
        this.info = { room, state };
    }

    resetClassMap() {
        const rooms = [...this.classMap.keys()].filter((room) => this.classMap.get(room));
        for (const room of rooms) this.classMap.set(room, null);
        this.roomList = rooms;
    }

    getStuMap(): Map<string, string>;
    getStuMap(room: string): string | undefined;
    getStuMap(room?: string) {
        return room ? this.stuMap.get(room) : this.stuMap;
    }

    setStuMap(room: string, uname: string) {
        this.stuMap.set(room, uname);
    }

    resetStuMap() {
        this.stuMap = new Map();
    }
}

/** Number of turns in the borrowing cycle. In the last one, a student asks for a book that is still locked. */
export const BORROWING_CYCLE = 5;

export class LibraryBooksStorC extends Store {
    /** Unlocked books, in the order in which they were unlocked. */
    @saved(arr(U32)) @writeNotify _books: number[] = [];
    /** Books that are still locked. Filled when the first one is unlocked. */
    @saved(arr(U32)) lockBookList: number[] = [];
    /** Whether all books are unlocked. */
    @saved(Bool) lockState = false;
    @saved(U32) count = 1;
    _specialBooks: number[] = [];

    setBooks(id: number) {
        if (this.lockBookList.length > 0 && !this.lockBookList.includes(id)) return;
        if (this._books.includes(id)) return;
        this._books.push(id);
        this.setBookList(id);
    }

    setBookList(id: number) {
        if (this.lockBookList.length === 0 && !this.lockState) this.lockBookList = [...initLibraryBooks().keys()];
        const at = this.lockBookList.indexOf(id);
        if (at >= 0) this.lockBookList.splice(at, 1);
        if (this.lockBookList.length === 0) this.lockState = true;
    }

    setSpecialBooks(id: number) {
        if (!this._specialBooks.includes(id)) this._specialBooks.push(id);
    }

    getBooks() {
        return this._books;
    }

    getLockBookList() {
        return this.lockBookList;
    }

    getSpecialBooks() {
        return this._specialBooks;
    }

    getCount() {
        return this.count;
    }

    /** Advances the borrowing cycle. */
    recordCount() {
        this.count = this.count >= BORROWING_CYCLE ? 1 : this.count + 1;
    }
}
