/*
 * Builds the developer panel as a GUI document of its own, which shares the game's render engine,
 * style sheets and canvas. Pointer events from the canvas are passed to it, and a permanent frame
 * step renders it and draws it through an overlay. Both depend on `ControlPanel.isActive`, so a
 * closed panel costs little and takes no new presses.
 */
import { Document } from 'zu_gui/engine/document';
import { Style } from 'zu_gui/engine/style';
import { getRoot, optionsOf, type ScreenFit } from 'zu_gui/main';
import { FormatEvent } from 'zu_gui/root/format_event';
import { Overlay } from 'zu_gui/root/overlay';
import type { Root } from 'zu_gui/root/root';
import { Painter } from 'zu_gui/widget/painter';
import { factory } from 'zu_gui/widget/widget';
import { ZUSYS } from 'zu_sys/index';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { ControlPanel } from './main';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'zu_common/control_panel/index': typeof import('zu_common/control_panel/index');
    }
}

const FONT = 'arial';

/** Registers the panel's font. Texts must name it, since the default font in the shared style sheets is the game's. */
export function setDefaultFont(document: Document) {
    document.addFont(FONT, 0.3, 0.3);
    document.addFontFace(FONT, FONT);
    // The list is shared by all documents, so the check keeps repeated calls from adding the font
    // twice.
    if (!Style.FontFamilyList.includes(FONT)) Style.FontFamilyList.push(FONT);
}

const readFit = () => ZUSYS.Env.get<ScreenFit>('adaptiveResult');
/**
 * The second argument is the scale from style to render pixels: a render width of 1500 for a style
 * width of 750 gives 2.
 */
const placeOf = (fit: ScreenFit) => optionsOf(fit, fit.renderSize.width / fit.styleSize.width);

function openDocument(game: Document): Document {
    const fit = readFit();
    const { width, height } = fit.layoutSize;
    const sheets = { class_sheet: game.getClassSheet(), font_sheet: game.getFontSheet() };
    const document = new Document(width, height, game.renderEngine, { ...placeOf(fit), ...sheets });
    setDefaultFont(document);
    return document;
}

/** Starts to pass pointer and wheel events to the panel too. */
function listen(document: Document): FormatEvent {
    const format = new FormatEvent(document);
    type Fire = typeof document.downFire;
    // Looks at `isActive` for each event, so the listeners can stay registered while the panel is
    // closed.
    const ifVisible =
        (fire: Fire): Fire =>
        (event) =>
            ControlPanel.isActive && fire(event);
    format.addDownListener(ifVisible(document.downFire));
    format.addMoveListener(ifVisible(document.moveFire));
    format.addWheelListener(ifVisible(document.wheelFire));
    // Not filtered, so that a press still ends if the panel was closed in the meantime.
    format.addUpListener(document.upFire);
    format.addCancelListener(document.cancelFire);
    format.format(getRoot().canvas!);
    return format;
}

function openRoot(document: Document): Root {
    const root = factory('zu_gui-root-root', new Painter(document)) as Root;
    root.create();
    root.mount(document.body);
    root.paint();
    root.eventFormat = listen(document);
    root.canvas = getRoot().canvas;
    return root;
}

/** Adds a frame step that draws the panel on top of the game. */
function drawOnTop(document: Document, game: Document) {
    const overlay = new Overlay(document, game.renderEngine.gl!);
    let lastFit = readFit();
    getGlobal().setPermanent(() => {
        if (!ControlPanel.isActive) return;
        const fit = readFit();
        // Compares by identity: a new size is noticed when `adaptiveResult` holds a new object,
        // not when its fields change. A change while the panel is closed is applied in the first
        // frame after it reopens.
        if (fit !== lastFit) document.resetSize(fit.layoutSize.width, fit.layoutSize.height, placeOf(fit));
        lastFit = fit;
        overlay.fit();
        document.render();
        overlay.draw();
    });
}

/** Opens the panel or shows it again, unless the first call disabled it. */
export function initControlPanel(enabled = true) {
    const game = getRoot().vdocument;
    if (!ControlPanel.isInited && enabled) {
        const document = openDocument(game);
        // Must be set before `ControlPanel.Init`, which opens the window through this root.
        ControlPanel.root = openRoot(document);
        drawOnTop(document, game);
    }
    // Gets the game's document, not the panel's, because the statistics are about the game. A
    // first call with false also sets `isInited`, so later calls build nothing.
    ControlPanel.Init(game, enabled);
}
