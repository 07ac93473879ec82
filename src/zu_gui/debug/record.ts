import { gui } from 'zu_gui/engine/gui_lib';
import { atomTable } from 'zu_utils/wasm/atom';
import { CmdList } from './commands';

type Command = (...args: unknown[]) => unknown;

/** A recorded command. */
export interface Recorded {
    /** Index in `CmdList`. */
    type: number;
    param: unknown[];
    /** Id of the node that the command has created. */
    node?: unknown;
    /** Texts of the atoms among the parameters, since another page may not know them. */
    atoms?: string[];
    jsObj?: unknown[];
}

/** Switches for the GUI engine and the recording, also available in the browser's console as `useLibCfg`. */
export const cfg = { useLib: true, record: false };

/** Recorded commands that the `recordHandlers` have not received yet. */
export const records: Recorded[] = [];
/** Called before a document is rendered, with the commands that were recorded since the last call. */
export const recordHandlers: ((frame: Recorded[]) => void)[] = [];

const CREATION = /^create_\w*node$/;
const commands = gui as unknown as Record<string, Command>;

const atomsIn = (args: unknown[]) =>
    args.flatMap((value) => (typeof value === 'number' ? (atomTable.get_string(value) ?? []) : []));

function endFrame() {
    if (!cfg.record || !records.length || !recordHandlers.length) return;
    const frame = records.splice(0);
    for (const handler of recordHandlers) handler(frame);
}

/** Set while a recorded command runs. The commands that it calls aren't recorded. */
let isInside = false;

function wrap(name: string, type: number) {
    const command = commands[name];
    const isCreation = CREATION.test(name);
    commands[name] = (...args) => {
        if (!cfg.useLib) return 0;
        if (name === 'render') endFrame();
        if (!cfg.record || isInside || name === 'render') return command(...args);
        const record: Recorded = { type, param: args };
        const atoms = atomsIn(args);
        if (atoms.length) record.atoms = atoms;
        records.push(record);
        isInside = true;
        try {
            const result = command(...args);
            if (isCreation) record.node = result;
            return result;
        } finally {
            isInside = false;
        }
    };
}

export function wrapCommands() {
    CmdList.forEach((name, type) => {
        if (name && commands[name]) wrap(name, type);
    });
}
