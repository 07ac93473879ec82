import type { Clip, Movements } from 'engine/crowd/body';
import { clerkWork, computerGame, deskWork, eat, lesson, perch, sleep, swing, toilet, wake } from './sitting';
import { attack, busy, cheer, cook, drink, fly, football, happy, hurt, idle, love, teach } from './standing';
import { carry, escape, run, walk } from './walking';

/** Returns the default animations of a build. Adults cheer instead of playing. */
const common = (build: string) => {
    const [standing, cheering, atDesk, atWork] = [idle(build), cheer(build), deskWork(build), busy(build)];
    return {
        idle: standing,
        walk: walk(build),
        run: run(build),
        take: carry(build),
        escape: escape(build),
        sit: atDesk,
        sit01: atDesk,
        sit02: atDesk,
        eat: eat(build),
        drink: drink(build),
        work: atWork,
        cook: atWork,
        happy: happy(build),
        hurt: hurt(build),
        love: standing,
        poss: cheering,
        sleep: standing,
        wake: standing,
        shit: standing,
        attack: standing,
        play01: cheering,
        play02: cheering,
        play03: cheering,
        play04: cheering,
    } satisfies Record<string, Clip>;
};

const atComputer = computerGame('student');
const adult = common('adult');
const kitchen = common('cook');

/** Animations by kind of person, under the names that the tables use. */
export const movements: Record<string, Movements> = {
    student: {
        build: 'student',
        clips: {
            ...common('student'),
            sit: lesson('student'),
            sit01: atComputer,
            sit02: atComputer,
            love: love('student'),
            sleep: sleep('student'),
            wake: wake('student'),
            shit: toilet('student'),
            attack: attack('student'),
            play01: football('student'),
            play02: perch('student'),
            play03: swing('student'),
            play04: fly('student'),
        },
    },
    visitor: { build: 'adult', clips: adult },
    teacher: { build: 'adult', clips: { ...adult, work: teach('adult') } },
    clerk: { build: 'adult', clips: { ...adult, work: clerkWork('adult') } },
    cook: {
        build: 'cook',
        clips: {
            ...kitchen,
            sit: kitchen.work,
            sit01: kitchen.work,
            sit02: kitchen.work,
            eat: kitchen.drink,
            cook: cook('cook'),
        },
    },
};
