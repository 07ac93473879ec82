import { RootWidget } from 'zu_common/ui/utils';
import type { EntryProps } from '../../main';
import { runCode } from './run';

/** Input field for code, with a button that runs it. */
export class Code extends RootWidget {
    declare props: EntryProps;

    click = () => {
        const input = this.getNodeById('code') as { value?: string } | undefined;
        try {
            runCode(input?.value ?? '');
        } catch {
            // Ignores errors in the entered code.
        }
    };
}
