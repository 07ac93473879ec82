import { RootWidget } from 'zu_common/ui/utils';
import { textOf } from '../lines';
import { runCode } from './run';

/** Input field for code, with a list of the entries that ran without an error and their results. */
export class Code1 extends RootWidget {
    list: [text: string, result: string][] = [];

    override setProps(props: object) {
        super.setProps(props);
        this.list = [];
    }

    click = () => {
        const input = this.getNodeById('code') as unknown as { value: string };
        try {
            const result = runCode(input.value);
            this.list.push([input.value, typeof result === 'string' ? result : textOf(result)]);
        } catch {
            return;
        }
        input.value = '';
        this.paint();
    };

    clear = () => {
        this.list = [];
        this.paint();
    };
}
