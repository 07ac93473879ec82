/*
 * Exposes the GUI engine as a flat table of commands that take numbers instead of objects.
 * Engines, documents, sheets and textures live in module-wide handle tables, while nodes are found
 * by id in the surface of their document. A caller therefore creates an engine, then a document
 * with it, then nodes in that document. Style commands are generated from `styleCommands` and all
 * take one path, which computes the changes, marks them as the node's own and writes them. The
 * other commands mostly look up their objects and delegate.
 */
import type { ResMgr } from 'engine/cache/res_mgr';
import { Engine, Screen } from 'engine/gui/engine';
import type { Classes } from 'engine/gui/shared/classes';
import type { Fonts } from 'engine/gui/shared/fonts';
import { contentSize, endOfText, screenBox } from 'engine/gui/shared/geometry';
import { hitTest } from 'engine/gui/shared/hit_test';
import { attach, detach, type GuiNode, type Kind, layerOf, MESH, PLACE } from 'engine/gui/shared/node';
import { PICTURES, type Pixels } from 'engine/gui/shared/picture_store';
import { props, type Values, write } from 'engine/gui/shared/props';
import { ZUSYS } from 'zu_sys/index';
import { retry } from 'zu_sys/net/retry';
import { resetGL } from 'zu_utils/render/gl_state';
import { utf8Decode } from 'zu_utils/util/util';
import { getAtom, getAtomnumber } from 'zu_utils/wasm/atom';
import { frameStatistics, listTextures, memoryStatistics, renderMeasured } from './gui_statistics';
import { type Change, type StyleCommand, styleCommands } from './gui_style';

/** A loaded image: alpha, format, 0, atom of its path, width, height, pixels and their number of bytes. */
export type TextureArgs = [
    alpha: number,
    format: number,
    unused: number,
    atom: number,
    width: number,
    height: number,
    pixels: unknown,
    bytes: number,
];
/** Loads an image. After `fail`, the GUI engine tries again as long as the image is needed. */
export type TextureRequest = (
    key: number,
    done: (...texture: TextureArgs) => void,
    fail: (reason: unknown) => void,
) => void;

const MODULE = 'zu_gui/engine/gui_lib';

/** Objects that callers refer to by number; 0 stands for none. */
class Handles<T> {
    /**
     * The first slot is filled from the start, so that real handles begin at 1 and looking up 0
     * fails.
     */
    private items: (T | undefined)[] = [undefined];

    /**
     * `push` returns the new length, so the first item makes the length 2 and gets handle 1.
     */
    add(item: T) {
        return this.items.push(item) - 1;
    }

    /**
     * Throws for 0, for numbers that were never given out and for handles that have been taken.
     */
    get(handle: number): T {
        const item = this.items[handle];
        if (item === undefined) throw new Error(`GUI engine: no such handle: ${handle}`);
        return item;
    }

    /**
     * Empties the slot without removing it, so that the other handles keep their meaning and no
     * number is given out twice. Taking a handle again returns undefined.
     */
    take(handle: number) {
        const item = this.items[handle];
        this.items[handle] = undefined;
        return item;
    }
}

const engines = new Handles<Engine>();
const documents = new Handles<Screen>();
const classSheets = new Handles<Classes>();
const fontSheets = new Handles<Fonts>();
const textures = new Handles<{ free(): void }>();
/**
 * Remembers which cache each engine was created with, for the statistics commands. The weak keys
 * don't keep an engine alive.
 */
const caches = new WeakMap<Engine, ResMgr>();

/**
 * Skips the unused third value and the atom, which callers use as the key of the picture, not as
 * part of its data.
 */
const pixelsOf = ([alpha, format, , , width, height, data, bytes]: TextureArgs): Pixels => ({
    alpha: alpha !== 0,
    format,
    width,
    height,
    data,
    bytes,
});

/**
 * Without a GL context, `gl` is null and `restore` does nothing. The statistics later list the
 * cache under the same `PICTURES` key that is registered here.
 */
function createEngine(gl: WebGLRenderingContext | null, cache: ResMgr) {
    cache.register(PICTURES, 10485760, 52428800, 300);
    const engine = new Engine(gl, {
        // This is the browser's global `document`, not a GUI document.
        canvas: () => document.createElement('canvas'),
        cache,
        keyOf: getAtomnumber,
        retry,
        // The check comes first, so that nothing is logged while errors are switched off for this
        // module.
        report: (source, reason) => ZUSYS.Log.cc.error(MODULE) && ZUSYS.Log.log('picture is missing:', source, reason),
        // Optional chaining skips the listener where there is no DOM or no font loading API.
        onFonts: (arrived) => globalThis.document?.fonts?.addEventListener('loadingdone', arrived),
        restore: () => gl && resetGL(gl),
    });
    caches.set(engine, cache);
    return engine;
}

/**
 * The assertion holds because `createEngine`, which makes all engines in the table, also records
 * their cache.
 */
const cacheOf = (doc: number) => caches.get(documents.get(doc).engine)!;

/**
 * An unknown document throws, but an unknown node gives undefined. Commands rely on this to ignore
 * destroyed nodes.
 */
const nodeOf = (doc: number, node: number): GuiNode | undefined => documents.get(doc).surface.nodes[node];

/**
 * For commands that have to return something about the node, and so can't ignore a missing one.
 */
function existing(doc: number, id: number): GuiNode {
    const node = nodeOf(doc, id);
    if (!node) throw new Error(`GUI engine: no such node: ${id}`);
    return node;
}

const create = (kind: Kind) => (doc: number) => documents.get(doc).surface.create(kind).id;
const idOf = (node: GuiNode | undefined) => node?.id ?? 0;

/**
 * Steps from the node's place among its parent's children. For a first child, a step of -1 reads
 * index -1, which is undefined and becomes 0; the same happens past the last child. A node without
 * a parent also gives 0.
 */
function sibling(doc: number, id: number, step: number) {
    const node = nodeOf(doc, id);
    const kids = node?.parent?.kids ?? [];
    return node && kids.length ? idOf(kids[kids.indexOf(node) + step]) : 0;
}

/**
 * Adds a class sheet, and applies it to the document's nodes that already use its classes: the sheet may be loaded
 * after they were created.
 */
function addClasses(doc: number, bytes: Uint8Array) {
    const { classes, surface } = documents.get(doc);
    classes.add(bytes);
    for (const node of surface.nodes) if (node?.classes.length) classes.apply(node, node.classes);
}

/** Current translation and rotation of a node. Commands add to these values. */
const steps: Record<string, (node: GuiNode) => Values> = {
    // The order of the values must match the index that the `transform_` commands change: first
    // the absolute part, then the percentage. Any further property that is changed by adding needs
    // an entry here, because `style` calls the entry without checking that it exists.
    translateX: (node) => [node.moveX, node.moveXShare],
    translateY: (node) => [node.moveY, node.moveYShare],
    rotate: (node) => [node.turn],
};

/**
 * Turns an entry of `styleCommands` into a command for a node. The entry only computes the
 * changes; all writing happens here.
 */
function style(command: StyleCommand) {
    const changes = styleCommands[command] as (args: never, now: (name: string) => Values) => Change[];
    return (doc: number, id: number, ...args: unknown[]) => {
        const node = nodeOf(doc, id);
        if (!node) return;
        // The node's first translation or rotation is added to the initial value, not to that of a class.
        const now = (name: string) => (node.own.has(name) ? steps[name](node) : props[name].init);
        for (const [name, values] of changes(args as never, now)) {
            // Marks the property as set on the node itself, so that the next adding command
            // continues from the current value. Translations by 10 and then by 5 therefore end 15
            // above the initial value.
            node.own.add(name);
            write(node, name, values);
        }
    };
}

/**
 * Built once from the keys of `styleCommands`, so a new entry there becomes a command without
 * further changes here.
 */
const styles = Object.fromEntries(
    (Object.keys(styleCommands) as StyleCommand[]).map((command) => [command, style(command)]),
) as Record<StyleCommand, (doc: number, node: number, ...args: unknown[]) => void>;

/** Class ids that `add_class` has collected for a node since `add_class_start`. */
const addedClasses = new WeakMap<GuiNode, number[]>();

/**
 * Commands of the GUI engine for the document model. `doc` is the id of a document, `id` that of a node. Style, text
 * and tree changes of a destroyed node are ignored.
 */
export const gui = {
    ...styles,

    create_engine: (gl: WebGLRenderingContext | null, cache: ResMgr) => engines.add(createEngine(gl, cache)),
    // Copies nothing: the new handle refers to the same engine, with the same cache and pictures.
    clone_engine: (engine: number) => engines.add(engines.get(engine)),
    // Ignored if the engine has no painter.
    set_shader: (engine: number, name: string, source: string) =>
        engines.get(engine).painter?.programs.set(name, source),

    create_gui(
        engine: number,
        width: number,
        height: number,
        request: TextureRequest,
        classSheet: number,
        fontSheet: number,
    ) {
        const shared = engines.get(engine);
        // Only the first document of an engine sets the loader; the request functions of later
        // documents are not used. The wrapper translates between the engine, which names images by
        // path, and the loader, which expects atoms and answers with a list of arguments.
        shared.request ??= (source, done, fail) =>
            request(getAtomnumber(source), (...texture) => done(pixelsOf(texture)), fail);
        // Handle 0 means that the document is created without a given sheet. Other handles come
        // from `get_class_sheet` and `get_font_sheet`, which lets documents share sheets.
        const classes = classSheet ? classSheets.get(classSheet) : undefined;
        const fonts = fontSheet ? fontSheets.get(fontSheet) : undefined;
        return documents.add(new Screen(shared, width, height, classes, fonts));
    },
    get_class_sheet: (doc: number) => classSheets.add(documents.get(doc).classes),
    get_font_sheet: (doc: number) => fontSheets.add(documents.get(doc).fonts),

    /**
     * Sets rotation and size of a document. Scale and position are ignored, because the transform of the root node
     * scales the layout to the screen.
     */
    set_project_transfrom(
        doc: number,
        _scaleX: number,
        _scaleY: number,
        _x: number,
        _y: number,
        degrees: number,
        width: number,
        height: number,
    ) {
        const screen = documents.get(doc);
        // Only whether there is a rotation counts, so 90 and 270 degrees have the same effect.
        screen.change({ turned: degrees !== 0 });
        screen.surface.resize(width, height);
    },
    set_view_port: (doc: number, x: number, y: number, width: number, height: number) =>
        documents.get(doc).setPort(x, y, width, height),
    set_scissor: (doc: number, x: number, y: number, width: number, height: number) =>
        documents.get(doc).setScissor(x, y, width, height),
    set_clear_color: (doc: number, r: number, g: number, b: number, a: number) =>
        documents.get(doc).change({ clear: [r, g, b, a] }),
    nullify_clear_color: (doc: number) => documents.get(doc).change({ clear: null }),
    // The framebuffer itself serves as the render target, so it is returned unchanged for
    // `bind_render_target`.
    create_render_target: (_doc: number, frame: WebGLFramebuffer | null) => frame,
    bind_render_target: (doc: number, frame: WebGLFramebuffer | null) => documents.get(doc).change({ frame }),

    calc: (doc: number) => documents.get(doc).surface.layout(),
    cal_layout: (doc: number) => documents.get(doc).surface.layout(),
    set_render_dirty: (doc: number) => documents.get(doc).invalidate(),
    render: (doc: number) => renderMeasured(documents.get(doc)),

    common_statistics: (doc: number) => frameStatistics(documents.get(doc)),
    // The cache belongs to the engine, so documents with the same engine report the same numbers.
    mem_statistics: (doc: number) => memoryStatistics(cacheOf(doc)),
    list_texture: (doc: number) => listTextures(cacheOf(doc)),

    create_node: create('box'),
    create_text_node: create('text'),
    create_image_node: create('image'),
    create_canvas_node: create('canvas'),
    append_child(doc: number, id: number, parentId: number) {
        const node = nodeOf(doc, id);
        const parent = nodeOf(doc, parentId);
        if (node && parent) attach(node, parent, null);
    },
    insert_before(doc: number, id: number, before: number) {
        const node = nodeOf(doc, id);
        const next = nodeOf(doc, before);
        // A node without a parent has no siblings, so nothing can be inserted before it.
        if (node && next?.parent) attach(node, next.parent, next);
    },
    remove_node(doc: number, id: number) {
        const node = nodeOf(doc, id);
        if (node) detach(node);
    },
    /** Returns the ids of the node and everything below it. */
    destroy_node(doc: number, id: number): number[] {
        const node = nodeOf(doc, id);
        if (!node) return [];
        const { surface, engine } = documents.get(doc);
        const gone = surface.destroy(node);
        // The canvas textures were made for these nodes by `set_canvas_size`, so they are released
        // along with them. Pictures from image files are not touched here.
        for (const { canvas } of gone) if (canvas) engine.uploader.release(canvas.handle);
        return gone.map((one) => one.id);
    },
    node_is_exist: (doc: number, id: number) => nodeOf(doc, id) !== undefined,
    get_layer(doc: number, id: number) {
        const node = nodeOf(doc, id);
        return node ? layerOf(node) : 0;
    },
    first_child: (doc: number, id: number) => idOf(nodeOf(doc, id)?.kids[0]),
    last_child: (doc: number, id: number) => idOf(nodeOf(doc, id)?.kids.at(-1)),
    next_sibling: (doc: number, id: number) => sibling(doc, id, 1),
    previous_sibling: (doc: number, id: number) => sibling(doc, id, -1),

    // `Math.round` rounds halves up, also below zero: 10.5 becomes 11, and -10.5 becomes -10.
    offset_top: (doc: number, id: number) => Math.round(existing(doc, id).y),
    offset_left: (doc: number, id: number) => Math.round(existing(doc, id).x),
    offset_width: (doc: number, id: number) => Math.round(existing(doc, id).width),
    offset_height: (doc: number, id: number) => Math.round(existing(doc, id).height),
    offset_document: (doc: number, id: number) => screenBox(existing(doc, id)),
    content_box: (doc: number, id: number) => contentSize(existing(doc, id)),
    text_end: (doc: number, id: number) => endOfText(existing(doc, id)),
    query: (doc: number, x: number, y: number) => idOf(hitTest(documents.get(doc).surface, x, y)),

    create_class_by_bin: addClasses,
    set_default_style_by_bin: (doc: number, bytes: Uint8Array) => documents.get(doc).classes.setBase(bytes),
    get_class: (doc: number, id: number) => documents.get(doc).classes.get(id),
    set_class(doc: number, id: number, classes: ArrayLike<number>) {
        const node = nodeOf(doc, id);
        // Copies the ids, so that the caller can go on using its array.
        if (node) documents.get(doc).classes.apply(node, Array.from(classes));
    },
    // Starts an empty list, dropping one from an earlier round. Nothing reaches the node until
    // `add_class_end`.
    add_class_start(doc: number, id: number) {
        const node = nodeOf(doc, id);
        if (node) addedClasses.set(node, []);
        return id;
    },
    // The index decides the place, so the calls may come in any order. The indexes must leave no
    // gap, because a gap would be passed on as undefined. For a destroyed node, the lookup with
    // undefined finds no list.
    add_class(doc: number, id: number, name: number, index: number) {
        const classes = addedClasses.get(nodeOf(doc, id)!);
        if (classes) classes[index] = name;
    },
    add_class_end(doc: number, id: number, _token: number) {
        const classes = addedClasses.get(nodeOf(doc, id)!);
        if (classes) gui.set_class(doc, id, classes);
    },

    set_text_content(doc: number, id: number, text: string) {
        const node = nodeOf(doc, id);
        if (node) documents.get(doc).surface.setText(node, text);
    },
    set_text_content_utf8: (doc: number, id: number, bytes: Uint8Array) =>
        gui.set_text_content(doc, id, utf8Decode(bytes)),
    // Marks the meshes of the node and of everything below it as outdated, without changing any
    // text.
    force_update_text(doc: number, id: number) {
        const update = (node: GuiNode) => {
            node.invalidate(MESH);
            node.kids.forEach(update);
        };
        const node = nodeOf(doc, id);
        if (node) update(node);
    },
    /** Registers a font family that consists of the font with the same name. */
    add_canvas_font(doc: number, _a: number, _b: number, name: number) {
        const [, family] = getAtom(name);
        documents.get(doc).fonts.add(family, [family]);
    },
    add_font_face(doc: number, _x: number, _size: number, _weight: number, family: number, names: ArrayLike<number>) {
        // An atom's text is the second item of what `getAtom` returns. The sources keep the order
        // of `names`.
        const sources = Array.from(names, (name) => getAtom(name)[1]);
        documents.get(doc).fonts.add(getAtom(family)[1], sources);
    },

    /**
     * Resizes a canvas and returns its texture, into which other code draws. Compared with the texture of an image
     * file, it is upside down.
     */
    set_canvas_size(
        doc: number,
        id: number,
        _width: number,
        _height: number,
        textureWidth: number,
        textureHeight: number,
        shownWidth: number,
        shownHeight: number,
    ): WebGLTexture | null {
        // Throws for a missing node, unlike the style commands.
        const node = existing(doc, id);
        const { uploader } = documents.get(doc).engine;
        // Passes on the previous handle, if there is one, because the next line overwrites the
        // node's only record of it.
        const handle = uploader.blank(textureWidth, textureHeight, node.canvas?.handle);
        node.canvas = { handle, width: textureWidth, height: textureHeight };
        // Shows only the used part of the texture, and swaps the vertical limits to turn the
        // picture the right way up. A texture of 400 by 200 with 300 by 100 shown gives [0, 0.5,
        // 0.75, 0]. The texture size must not be 0.
        write(node, 'imageClip', [0, shownHeight / textureHeight, shownWidth / textureWidth, 0]);
        return (handle as { texture?: WebGLTexture }).texture ?? null;
    },
    // Needed after drawing into the texture, since that happens outside the engine.
    update_canvas: (doc: number, id: number) => nodeOf(doc, id)?.invalidate(PLACE),

    // The picture is stored under its path, the text of the atom. The returned handle is what
    // `destroy_texture_res` needs to free it.
    create_texture_res(doc: number, ...texture: TextureArgs) {
        const [, path] = getAtom(texture[3]);
        return textures.add(documents.get(doc).engine.pictures.add(path, pixelsOf(texture)));
    },
    renew_texture_res: (doc: number, ...texture: TextureArgs) =>
        documents.get(doc).engine.pictures.renew(getAtom(texture[3])[1], pixelsOf(texture)),
    // Destroying a handle a second time does nothing, because its slot is already empty.
    destroy_texture_res: (handle: number) => textures.take(handle)?.free(),
    texture_is_exist: (doc: number, _type: number, key: number) =>
        documents.get(doc).engine.pictures.has(getAtom(key)[1]),
};
