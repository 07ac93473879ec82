import type { Document } from 'zu_gui/engine/document';
import { gui } from 'zu_gui/engine/gui_lib';
import { get } from 'zu_sys/net/http';
import { getAtomnumber } from 'zu_utils/wasm/atom';
import { CmdList } from './commands';
import type { Recorded } from './record';

type Command = (...args: unknown[]) => unknown;
const commands = gui as unknown as Record<string, Command | undefined>;

/** Commands that aren't replayed: they set up the engine, documents, render targets and the textures of canvases. */
const notPlayed = /^(create_engine|create_gui|set_shader|\w+_render_target|set_canvas_size)$/;
/** Commands with two node ids, as second and third argument. */
const linksNodes = /^(append_child|insert_before)$/;
/** Commands whose second argument must stay as it was recorded, since it isn't a node id. */
const takesNoNode = /^(set_(view_port|clear_color)|add_(canvas_font|font_face)|query|get_class|\w+_by_bin)$/;
const takesBytes = /_(by_bin|utf8)$/;

const isList = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** Restores lists that were typed arrays: JSON stores those as objects with the indices as keys. */
function revive(value: unknown, name: string): unknown {
    if (!isList(value) || Array.isArray(value)) return value;
    return takesBytes.test(name) ? Uint8Array.from(Object.values(value)) : Object.values(value);
}

/** Replays recordings in the running game's document. */
export class Player {
    /** Current node ids, by those in the recording. */
    private readonly nodes = new Map<unknown, unknown>();

    constructor(private readonly document: Document) {}

    /** Replays the files from this number on, until one is missing. */
    async play(number: number): Promise<void> {
        let frames: Recorded[][];
        try {
            frames = JSON.parse((await get(`/gui_cmd/cmd_${number}.gui_cmd.json`)) as string);
        } catch {
            console.log('playRecord fail=========', number + 1);
            return;
        }
        console.log('playRecord success=========', number + 1);
        for (const frame of frames) {
            await nextTurn();
            console.log('playRecord start: ');
            for (const command of frame) this.run(command);
            console.log('playRecord end: ');
        }
        await nextTurn();
        return this.play(number + 1);
    }

    private run({ type, param, node, atoms = [], jsObj }: Recorded) {
        const name = CmdList[type] ?? '';
        const { uniqueID } = this.document;
        // Skips the commands of other documents: labels in the scene and the developer panel.
        if (!commands[name] || notPlayed.test(name) || param[0] !== uniqueID) return;
        for (const text of atoms) getAtomnumber(text);
        if (jsObj) Object.assign(globalThis, { __jsObj: jsObj[0] });
        const nodeCount = linksNodes.test(name) ? 2 : takesNoNode.test(name) ? 0 : 1;
        const args = param
            .slice(1)
            .map((value, i) => (i < nodeCount ? (this.nodes.get(value) ?? value) : revive(value, name)));
        try {
            const result = commands[name](uniqueID, ...args);
            if (node !== undefined) this.nodes.set(node, result);
        } catch (error) {
            console.error(`playRecord, ${name}:`, error);
        }
    }
}

const nextTurn = () => new Promise<void>((done) => setTimeout(done));
