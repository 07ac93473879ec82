import { getMap } from 'app_a/util/cfg_map';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { TOTAL_COM_NUM } from 'app_b/cfg/school_level/level.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { SECONDS } from 'app_b/constant/school_con';
import { ClassroomBindStoreC, RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import {
    CurrencyStoreC,
    DecorationStoreC,
    FlyersC,
    SchoolLevelC,
    TaskStoreC,
} from 'app_b/ecs/component/school_store_c';
import { getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { EconomyC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { makeDice } from 'app_b/scene/dice';
import { hasPlaceForStudent } from 'app_b/utils/npc_fun_tool';
import { getHourlyIncome, getHourlySpend } from 'app_b/widget/economy/economy_tool';
import { getTaskCfg } from 'app_c/ecs/system/logic_util';
import { FrameTime } from 'zu_common/scene/single/global';
import type { Rand } from 'zu_utils/math/rand';
import { beginUnguided } from './fresh';
import { Office } from './office';
import { openSchool, type School } from './open';
import { findFacilities, findRooms, type Wish } from './wishes';

/** How a simulated player plays. */
export interface Player {
    /** Maximum number of the principal's tasks solved per school day. */
    answers: number;
    /** Free wishes per real day, which is five school days of play. */
    wishes: number;
    /** Game seconds between two decisions. */
    pause: number;
    /** Number of random offers of which the player buys the best. */
    care: number;
    /** The player saves money for a room that costs at most this number of days' income. */
    patience: number;
    /** Whether the player follows the task list and hands out flyers. */
    reads: boolean;
}

export const players: Record<string, Player> = {
    careless: { answers: 1, wishes: 1, pause: 60, care: 1, patience: 0, reads: false },
    sensible: { answers: 2, wishes: 3, pause: 30, care: 5, patience: 2, reads: true },
    clever: { answers: 3, wishes: 3, pause: 15, care: 100, patience: 2, reads: true },
};

/** Result of one school day for the player. */
export interface Balance {
    /** Income after wages. */
    income: number;
    hourly: number;
    wages: number;
    purse: number;
    rooms: number;
    /** Completion of the school in percent. */
    built: number;
    level: number;
    teachers: number;
    cooks: number;
    students: number;
    /**
     * Number of kinds of things for sale at noon. `now`: cheaper than the purse plus half a day's income. `soon`:
     * dearer than the purse, but cheaper than five days' income.
     */
    choice: [now: number, soon: number];
    /** Income from the player's actions, by kind of action. */
    from: Record<string, number>;
}

/** A task that was current from `begin` to `end`, in school days: 2.5 is noon of the second day. */
export interface TaskTime {
    name: string;
    begin: number;
    /** Missing while the task is current. */
    end?: number;
}

const SEED = 1;
const FRAMES_A_SECOND = 62.5;
const PAID_HOURS = 16;
/** Hours of income that a solved task earns. */
const HOURS_PER_ANSWER = 8;
const SCHOOL_DAYS_PER_REAL_DAY = 5;
/** Game seconds of the day. The player buys things and solves tasks between the first and the last. */
const [MORNING, NOON, EVENING] = [210, 360, 690];
const CLASSROOMS = [1, 2, 3, 4, 5, 6];

/** A simulated player who leads a new school from its first morning on. */
export class Principal {
    private readonly office: Office;
    private readonly dice: Rand;
    private spent = 0;
    private days = 0;
    private from: Record<string, number> = {};
    private lastIncome = 500;
    /** Number of flyers still to be handed out. */
    private flyers = 0;
    readonly tasks: TaskTime[] = [];

    private constructor(
        readonly school: School,
        private readonly player: Player,
    ) {
        this.office = new Office(school.world);
        this.dice = makeDice(SEED, this.school.world.single(FrameTime));
    }

    static async begin(player: Player): Promise<Principal> {
        const principal = new Principal(await openSchool({ seed: SEED, begin: beginUnguided }), player);
        principal.followGuides();
        return principal;
    }

    private get purse() {
        return this.school.world.single(CurrencyStoreC).hasCurrency();
    }

    // ---- a day

    live(): Balance {
        const { schoolTimeInfo: time } = this.school.world.single(TimelineC);
        const { day, ter } = time;
        const before = this.purse;
        let students = 0;
        let choice: Balance['choice'] | undefined;
        [this.spent, this.from] = [0, {}];
        if (this.days++ % SCHOOL_DAYS_PER_REAL_DAY === 0) this.beginRealDay();
        let { answers } = this.player;
        while (time.day === day && time.ter === ter) {
            if (time.sec >= NOON) choice ??= this.findChoice();
            if (time.sec > MORNING && time.sec < EVENING) {
                this.earn('answers', () => {
                    if (answers > 0 && this.office.answerTask()) answers--;
                });
                this.office.celebrate();
                this.decide();
            }
            this.school.run(this.player.pause * FRAMES_A_SECOND);
            students = Math.max(students, this.namesOf(NpcType.stu).length);
        }
        const income = this.purse - before + this.spent;
        this.lastIncome = Math.max(income, 1);
        return { income, students, choice: choice ?? [0, 0], ...this.sumUp() };
    }

    private sumUp() {
        const { unlockList, completed } = this.school.world.single(DecorationStoreC).info;
        const economy = this.school.world.single(EconomyC);
        const count = (type: number) => this.namesOf(type).length;
        return {
            hourly: getHourlyIncome(economy),
            wages: getHourlySpend(economy),
            purse: this.purse,
            rooms: [...getMap(RoomPlanCfg)!.values()].filter(({ uname }) => unlockList.includes(uname)).length - 1,
            built: Math.round((100 * completed) / TOTAL_COM_NUM),
            level: this.school.world.single(SchoolLevelC).get(),
            teachers: count(NpcType.tea),
            cooks: count(NpcType.che),
            from: this.from,
        };
    }

    private findChoice(): Balance['choice'] {
        const wishes = [...findRooms(this.school.world), ...findFacilities(this.school.world)];
        const count = (isMeant: (price: number) => boolean) =>
            new Set(wishes.filter(({ price }) => isMeant(price)).map(({ name }) => name)).size;
        return [
            count((price) => price < this.purse + this.lastIncome / 2),
            count((price) => price > this.purse && price < 5 * this.lastIncome),
        ];
    }

    private namesOf(type: number) {
        return [...this.school.world.single(NpcStoreC).getNpcMap()].filter(([, one]) => one === type);
    }

    private earn(from: string, get: () => unknown) {
        const before = this.purse;
        get();
        this.from[from] = (this.from[from] ?? 0) + this.purse - before;
    }

    private buy(order: () => number | null | undefined): boolean {
        const before = this.purse;
        const isDone = (order() ?? 0) > 0;
        this.spent += before - this.purse;
        return isDone;
    }

    /** Begins a real day: free wishes, new candidates, and flyers for the parents who pass by. */
    private beginRealDay() {
        const hasFountain = this.school.world.single(DecorationStoreC).getUnlockList().includes('school01$par01');
        for (let i = 0; i < this.player.wishes && hasFountain; i++) this.earn('wishes', () => this.office.wish());
        for (const type of [NpcType.tea, NpcType.che]) this.office.seeCandidates(type);
        this.flyers = this.player.reads ? this.school.world.single(FlyersC).totalNum : 0;
    }

    // ---- decisions

    /** Takes the steps that the guides require of every player. */
    private followGuides() {
        const desk = (n: number) => () => this.office.buyFacility(`school01$cla01$cla01_desk0${n}`);
        const steps = [
            () => this.office.hire(NpcType.fin, 83001),
            () => this.office.hire(NpcType.tea, 93012),
            desk(1),
            () => this.office.buyFacility('school01$cla01$cla01_waterdis'),
            desk(2),
            () => this.office.buildRoom('school01$can01'),
            () => this.office.hire(NpcType.che, 72001),
            () => this.office.buyFacility('school01$can01$can01_table01'),
            () => this.office.acceptGift(300),
            ...[3, 4, 5, 6, 7, 8].map(desk),
            () => this.office.hire(NpcType.tea, 92002),
            () => this.office.buildRoom('school01$lib01'),
        ];
        for (const step of steps) step();
        this.fillPosts();
    }

    private decide() {
        const { care, patience, reads } = this.player;
        this.earn('shop', () => this.office.emptyTill());
        while (this.claim());
        this.fillPosts();
        while (this.flyers > 0 && this.hasPlace() && this.office.giveFlyer()) this.flyers--;
        const [room] = findRooms(this.school.world);
        const affordable = findFacilities(this.school.world).filter(({ price }) => price <= this.purse);
        const requested = reads && affordable.find(({ isAsked }) => isAsked);
        if (requested) this.buy(() => this.office.buyFacility(requested.uname));
        else if (room && room.price <= this.purse) this.buy(() => this.office.buildRoom(room.uname));
        else if (affordable.length > 0 && !(room && room.price <= patience * this.lastIncome)) {
            const offers = care < affordable.length ? this.dice.shuffle(affordable).slice(0, care) : affordable;
            const [best] = offers.sort((a, b) => this.worthOf(b) - this.worthOf(a));
            this.buy(() => this.office.buyFacility(best!.uname));
        }
    }

    /** Whether a flyer would bring a student who can stay. */
    private hasPlace() {
        const { world } = this.school;
        return hasPlaceForStudent(world.single(NpcStoreC).npcNum, world.single(DecorationStoreC).getUnlockList());
    }

    /** Estimates the daily gain per coin spent. */
    private worthOf({ gains, price }: Wish): number {
        const students = this.namesOf(NpcType.stu).length;
        const worth: Record<string, number> = {
            stuSubsidy: PAID_HOURS + HOURS_PER_ANSWER * this.player.answers,
            consumer: 1.5 * students,
            extra: 0.5 * students,
            tuition: students / 4,
            mood: 5,
        };
        return gains.reduce((sum, { k, v }) => sum + v * (worth[k] ?? 0), 0) / (price + 1);
    }

    private claim() {
        let code: number | undefined;
        this.logTask();
        this.earn('tasks', () => {
            code = this.office.claimTask();
        });
        this.logTask();
        return code === 1;
    }

    private logTask() {
        const name = getTaskCfg(this.school.world.single(TaskStoreC).getCurrentTask())?.name;
        const last = this.tasks.at(-1);
        if (name === last?.name) return;
        const now = this.days + this.school.world.single(TimelineC).schoolTimeInfo.sec / SECONDS;
        if (last) last.end ??= now;
        if (name) this.tasks.push({ name, begin: now });
    }

    /** Fills vacant posts in the classrooms. Hires a cook if needed, unless a post stays vacant. */
    private fillPosts() {
        const built = this.school.world.single(DecorationStoreC).getUnlockList();
        const posts = this.school.world.single(ClassroomBindStoreC);
        const teachers = [...this.school.world.single(NpcStoreC).npcNum.get(NpcType.tea)!];
        const held = new Set([...posts.dirty.values()].flatMap(({ Chinese, Math }) => [Chinese, Math]));
        for (const n of CLASSROOMS.filter((n) => built.includes(`school01$cla0${n}`))) {
            const room = posts.get(`school01$cla0${n}`)!;
            for (const subject of ['Chinese', 'Math'] as const) {
                if (room[subject]) continue;
                const free = teachers.find((idx) => !held.has(idx)) ?? this.hire(NpcType.tea);
                if (!free) return;
                held.add(free);
                this.office.appoint(n, subject, free);
            }
            if (!room.Master) this.office.appointMaster(room.Chinese!);
        }
        if (this.namesOf(NpcType.stu).length > 12 * this.namesOf(NpcType.che).length) this.hire(NpcType.che);
    }

    /**
     * Hires the cheapest candidate if the purse can pay the price, which may be at most half a day's income. Returns
     * the index of the new employee.
     */
    private hire(type: number): number | undefined {
        const candidates = (this.school.world.single(RecruitListStoreC).info.get(type) ?? []).map(
            (id) => getSubjectCfg(type)!.get(id)!,
        );
        const [cheapest] = candidates.sort((a, b) => a.needMoney - b.needMoney);
        if (!cheapest || cheapest.needMoney > Math.min(this.purse, this.lastIncome / 2)) return undefined;
        const before = this.school.world.single(NpcStoreC).npcNum.get(type)!.slice();
        if (!this.buy(() => this.office.hire(type, cheapest.id))) return undefined;
        return this.school.world
            .single(NpcStoreC)
            .npcNum.get(type)!
            .find((idx) => !before.includes(idx));
    }
}
