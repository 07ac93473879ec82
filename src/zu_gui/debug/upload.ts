import { HttpRequest } from 'zu_sys/net/http';
import { cfg, type Recorded, recordHandlers } from './record';

const FOLDER = 'gui_cmd';
const PAUSE = 600_000;

let waiting: Recorded[][] = [];
let files = 0;
let isSending = false;
let target: number | string | undefined;
let isRecording = false;

/** Whether the server has taken it. */
async function send(name: string, text: string): Promise<boolean> {
    const form = new FormData();
    form.append('content', new Blob([text], { type: 'application/json' }), `${FOLDER}/${name}`);
    const { protocol, hostname, port } = location;
    const url = `${protocol}//${hostname}:${target ?? port}/upload`;
    try {
        const answer = await new HttpRequest('POST', url).request(null, form);
        if (answer) {
            console.log(name, 'success');
            return true;
        }
        console.warn(name, answer);
        alert(`怎么搞的😒😒😒,输个路径都输不对🙈\n${FOLDER}`);
    } catch (error) {
        console.warn(name, error);
    }
    return false;
}

/** What could not be sent goes with the next file: they are played in turn, and none may be missing. */
async function sendWaiting() {
    if (isSending || !waiting.length) return;
    isSending = true;
    const frames = waiting;
    waiting = [];
    if (await send(`cmd_${files}.gui_cmd.json`, JSON.stringify(frames))) files++;
    else waiting = [...frames, ...waiting];
    isSending = false;
}

/** Sends what has been recorded since the last time to the development server. */
export function recordCmd(port?: number | string) {
    target = port ?? target;
    void sendWaiting();
}

/** Records from now on, and sends it every ten minutes. */
export function loopRecord(port?: number | string) {
    cfg.record = true;
    if (!isRecording) {
        isRecording = true;
        recordHandlers.push((frame) => waiting.push(frame));
        setInterval(() => recordCmd(), PAUSE);
    }
    recordCmd(port);
}
