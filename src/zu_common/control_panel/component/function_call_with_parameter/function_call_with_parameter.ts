import { RootWidget } from 'zu_common/ui/utils';
import type { EntryProps } from '../../main';

const readers: Record<string, (text: string) => unknown> = {
    string: (text) => text,
    number: Number,
    boolean: (text) => text === '1' || text === 'true',
};

/** Converts the entered texts to the types of the function's parameters. */
const valuesOf = (texts: string[], types: string[]) => types.map((type, i) => readers[type]?.(texts[i]));

/** Calls a function with the values of the input fields. */
export class FunctionCallWithParameter extends RootWidget {
    declare props: EntryProps;
    displayFlag = true;

    trigger = () => {
        this.displayFlag = !this.displayFlag;
        this.paint();
    };

    click = () => {
        const { func, parmTypes = [] } = this.props;
        const inputs = parmTypes.map((_type, i) => this.getNodeById(String(i)) as { value?: string } | undefined);
        const texts = inputs.map((input) => input?.value ?? '');
        (func as ((values: unknown[]) => void) | undefined)?.(valuesOf(texts, parmTypes));
    };
}
