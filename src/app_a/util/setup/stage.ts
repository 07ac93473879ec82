import { AdaptationManage } from 'app_a/root/adaptation';
import { setDefaultFont } from 'app_a/util/default_style';
import { notifyMsg } from 'app_a/util/notice';
import type { Document } from 'zu_gui/engine/document';
import { getRoot, openRoot } from 'zu_gui/main';
import { Overlay } from 'zu_gui/root/overlay';
import { drawLogo } from 'zu_sys/render/logo';
import type { GL } from 'zu_utils/render/gl_state';
import { getGlobal } from 'zu_utils/util/frame_mgr';

const FRAME_TIME_MS = 33;

let gl: GL;

/** Clears the canvas. Runs in each frame, right before the school is drawn. */
export function clearFrame() {
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.enable(gl.SCISSOR_TEST);
    gl.scissor(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight);
    gl.clearColor(0, 0, 0, 0);
    gl.clear(gl.COLOR_BUFFER_BIT);
    gl.disable(gl.SCISSOR_TEST);
}

/** Called when the size of the canvas changes: updates the safe area and notifies the screens. */
function fitScreens() {
    AdaptationManage.setInfo();
    notifyMsg('resize');
}

function addOverlay(document: Document) {
    const frames = getGlobal();
    const overlay = new Overlay(document, gl, fitScreens);
    overlay.fit();
    frames.setPermanentBefore(overlay.fit);
    frames.setPermanentBefore(clearFrame);
    frames.setPermanent(overlay.draw);
    frames.setPermanent(drawLogo);
    frames.setInterval(FRAME_TIME_MS);
}

/** Opens the root of all screens, which are drawn over the school. */
export function openStage() {
    const page = globalThis as unknown as { vdocument: Document };
    setDefaultFont(page.vdocument);
    openRoot('app_a-root-root');
    gl = getRoot().canvas!.getContext('webgl')!;
    addOverlay(page.vdocument);
}
