import { reportFailure } from 'zu_utils/util/failure';

export type FrameCall = () => void;

/**
 * Functions to be called once, during the next render. Functions that are added while this list is being called wait
 * for the following render.
 */
export class FrameCalls {
    private list: FrameCall[] = [];

    add(call: FrameCall) {
        this.list.push(call);
    }

    remove(call: FrameCall) {
        this.list = this.list.filter((one) => one !== call);
    }

    run() {
        const calls = this.list;
        this.list = [];
        for (const call of calls) {
            try {
                call();
            } catch (error) {
                reportFailure('zu_gui/engine/document', error);
            }
        }
    }
}
