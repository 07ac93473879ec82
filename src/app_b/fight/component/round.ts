import { Component, writeNotify } from 'zu_utils/util/ecs';
import { NumberC } from './number_c';

/** Last round in which the fighter took its turn. */
export class RoundCountC extends NumberC {}
/** Order within a round: the highest value acts first, 0 never acts. */
export class RoundOrderC extends NumberC {}
/** 1 while it is the fighter's turn. */
export class RoundStateC extends NumberC {}

/** Signals that an entity is ready. Has no effect, since `RoundAutoReadySys` lets each round begin immediately. */
export class ReadyCmdC extends Component {
    arr: unknown[] = [];

    /** Last command. Writing appends one. */
    @writeNotify
    get value(): unknown {
        return this.arr[this.arr.length - 1];
    }

    set value(command: unknown) {
        this.arr.push(command);
    }
}
