import { AdaptationManage } from 'app_a/root/adaptation';
import { setDefaultFont } from 'app_a/util/default_style';
import { notifyMsg } from 'app_a/util/notice';
import type { Document } from 'zu_gui/engine/document';
import { getRoot, openRoot } from 'zu_gui/main';
import { Overlay } from 'zu_gui/root/overlay';
import { drawLogo } from 'zu_sys/render/logo';
import type { GL } from 'zu_utils/render/gl_state';
import { RES_FONT } from 'zu_utils/res/res_load';
import { ResTab } from 'zu_utils/res/res_mgr';
import { getGlobal } from 'zu_utils/util/frame_mgr';

const FRAME_TIME = 33;

/** The letters of each family. */
export const fonts: Record<string, string> = {
    'FZZZHONGJW--GB1-0': 'res_3d/font/FZZZHONGJW--GB1-0.TTF',
    'regular-regular': 'res_3d/font/regular-regular.ttf',
    'SOURCEHANSANSK-MEDIUM': 'res_3d/font/SOURCEHANSANSK-MEDIUM.TTF',
};

/** The game goes on with whatever letters the device has. */
async function loadFonts() {
    const tab = new ResTab();
    const loads = Object.entries(fonts).map(([family, path]) => tab.load(RES_FONT, path, [{ family }]));
    await Promise.all(loads).catch((error) => console.error('load font error !!!!', error));
}

let gl: GL;

/** The first step of every frame; what draws the school comes right after it. */
export function clearFrame() {
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.enable(gl.SCISSOR_TEST);
    gl.scissor(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight);
    gl.clearColor(0, 0, 0, 0);
    gl.clear(gl.COLOR_BUFFER_BIT);
    gl.disable(gl.SCISSOR_TEST);
}

/** Screens that lie within the safe area place themselves anew. */
function fitScreens() {
    AdaptationManage.setInfo();
    notifyMsg('resize');
}

function layOver(document: Document) {
    const frames = getGlobal();
    const overlay = new Overlay(document, gl, fitScreens);
    overlay.fit();
    frames.setPermanentBefore(overlay.fit);
    frames.setPermanentBefore(clearFrame);
    frames.setPermanent(overlay.draw);
    frames.setPermanent(drawLogo);
    frames.setInterval(FRAME_TIME);
}

/** Opens the root of all screens, drawn over whatever else the canvas shows. */
export async function openStage() {
    await loadFonts();
    const page = globalThis as unknown as { vdocument: Document };
    setDefaultFont(page.vdocument);
    openRoot('app_a-root-root');
    gl = getRoot().canvas!.getContext('webgl')!;
    layOver(page.vdocument);
}
