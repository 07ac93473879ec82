import { Component, writeNotify } from 'zu_utils/util/ecs';
import { NumberC } from './number_c';

/** The last round in which the fighter took its turn. */
export class RoundCountC extends NumberC {}
/** Who has the highest acts first; who has 0 never acts. */
export class RoundOrderC extends NumberC {}
/** 1 while it is the fighter's turn. */
export class RoundStateC extends NumberC {}

/** Whoever has one says here that the next round may begin. */
export class ReadyCmdC extends Component {
    arr: unknown[] = [];

    /** The last command. Writing appends one. */
    @writeNotify
    get value(): unknown {
        return this.arr[this.arr.length - 1];
    }

    set value(command: unknown) {
        this.arr.push(command);
    }
}
