/*
 * Component that holds one number and notifies when it is written.
 */
import { Component, writeNotify } from 'zu_utils/util/ecs';

export class NumberC extends Component {
    @writeNotify value: number;

    constructor(value = 0) {
        super();
        this.value = value;
    }
}
