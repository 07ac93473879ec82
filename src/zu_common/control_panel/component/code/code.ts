import { RootWidget } from 'zu_common/ui/utils';
import type { EntryProps } from '../../main';
import { runCode } from './run';

/** A line of code to run. */
export class Code extends RootWidget {
    declare props: EntryProps;

    click = () => {
        const input = this.getNodeById('code') as { value?: string } | undefined;
        try {
            runCode(input?.value ?? '');
        } catch {
            // whoever types sees that nothing has happened
        }
    };
}
