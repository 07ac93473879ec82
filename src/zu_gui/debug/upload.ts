import { HttpRequest } from 'zu_sys/net/http';
import { cfg, type Recorded, recordHandlers } from './record';

const FOLDER = 'gui_cmd';
const UPLOAD_INTERVAL_MS = 600_000;

let waiting: Recorded[][] = [];
let files = 0;
let isSending = false;
let target: number | string | undefined;
let isRecording = false;

/** Returns whether the server has accepted the file. */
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

/** Sends the waiting frames as one file. If that fails, the next file contains them: a replay needs all frames. */
async function sendWaiting() {
    if (isSending || !waiting.length) return;
    isSending = true;
    const frames = waiting;
    waiting = [];
    if (await send(`cmd_${files}.gui_cmd.json`, JSON.stringify(frames))) files++;
    else waiting = [...frames, ...waiting];
    isSending = false;
}

/** Sends the recorded frames that the development server hasn't received yet. */
export function recordCmd(port?: number | string) {
    target = port ?? target;
    void sendWaiting();
}

/** Starts recording, and sends the recorded commands every ten minutes. */
export function loopRecord(port?: number | string) {
    cfg.record = true;
    if (!isRecording) {
        isRecording = true;
        recordHandlers.push((frame) => waiting.push(frame));
        setInterval(() => recordCmd(), UPLOAD_INTERVAL_MS);
    }
    recordCmd(port);
}
