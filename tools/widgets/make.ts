/*
 * Compiles the templates, styles and configurations of all screens and writes four files per
 * package. `make` gathers pictures, sources and scripts, `makeWidgets` sorts the compiled parts
 * into packages, and `make` then minifies the templates and writes the result. All style sheets
 * are read before the first template, because a template can use the joined shared sheets. The
 * steps share one cache that compares their inputs by identity, so a step that returns the same
 * object as before lets the steps after it reuse their results too.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { transform } from 'esbuild';
import { encodeClassSheet, type StyleTexts } from 'zu_gui/engine/class_file';
import { helperNames } from 'zu_gui/widget/tpl';
import type { WidgetFiles } from 'zu_gui/widget/widget';
import { murmurhash3_32s } from 'zu_utils/util/hash';
import type { Job } from '../build/maker';
import { Pictures } from '../pictures/table';
import { readConfig, readGroups } from './config';
import { Memory } from './memory';
import { describe, Problems } from './problems';
import { checkScreens, readScripts, type Script } from './scripts';
import { readStyles, type Styles } from './sheets';
import { fileOf, isWidget, nameOf, readSources, type Source } from './sources';
import { compileTemplate } from './template';

/** Cached results: after an edit, only what it affects is compiled again. */
const cache = new Memory();

const TEMPLATES = 'zu_gui/widget/tpl';
const PICTURES = 'psd/combine_img.widcfg';

/** Compiled screens of a package. */
class Package {
    widgets: Record<string, unknown> = {};
    sheets: Record<string, { anim: unknown }> = {};
    classes: [id: number, texts: StyleTexts][] = [];
    templates: string[] = [];
}

export interface Made {
    packages: Map<string, Package>;
    problems: Problems;
}

const filesOf = (source: Source, isAnimated: boolean): WidgetFiles => {
    const name = source.path.split('/').pop();
    if (source.tpl === undefined) {
        return { tpl: 'zu_gui/ui/imgmap_ui.tpl', widget: 'zu_gui/ui/imgmap_ui', cfg: `./${name}.cfg` };
    }
    // Spreading undefined or an empty text adds no key, so a widget without a script has no
    // `widget` entry. An animated one gets `css` even without a sheet of its own, since its
    // keyframes can come from a shared sheet.
    return {
        tpl: `./${name}.tpl`,
        ...(source.ts && { widget: `./${name}` }),
        ...(source.cfg && { cfg: `./${name}.cfg` }),
        ...((source.wcss || isAnimated) && { css: `./${name}.wcss` }),
    };
};

const defineTemplate = (path: string, code: string) =>
    `_$zu.define(${JSON.stringify(path)}, ["require", "exports", "module", "${TEMPLATES}"], (_r, exports, _m, tpl) => {
exports.tpl = tpl.toFunComplete((${helperNames}) =>${code}, ${JSON.stringify(path)});
});`;

/**
 * In `defineTemplate` this makes a function that returns another function: calling the outer one
 * with the helpers still works, and only the inner one throws.
 */
const broken = (message: string) => ` () => { throw new Error(${JSON.stringify(message)}); }`;

/** Merges the shared sheets, whose classes all screens can use. */
function joinStyles(sheets: Styles[]): Styles {
    const joined: Styles = { classes: new Map(), animations: new Map(), keyframes: {} };
    for (const { classes, animations, keyframes } of sheets) {
        for (const [name, texts] of classes) joined.classes.set(name, texts);
        for (const [name, animation] of animations) joined.animations.set(name, animation);
        Object.assign(joined.keyframes, keyframes);
    }
    return joined;
}

/** Compiles all screens. One with a broken template throws the error when it is opened; the others work. */
export function makeWidgets(sources: Source[], pictures: Pictures, scripts: Script[] = []): Made {
    const packages = new Map<string, Package>();
    const problems = new Problems();
    const groups = readGroups();
    const names = sources.filter(isWidget).map(nameOf);
    // Templates and scripts depend on this set by identity. It stays the same object while the
    // names and their order do; an added or renamed screen gives a new set, and all of them are
    // checked again.
    const widgets = cache.get('widgets', names, problems, () => new Set(['psd-imgmap', ...names]));
    const readSheet = (source: Source) =>
        cache.get(fileOf(source, 'wcss'), [source.wcss, pictures], problems, (found) =>
            readStyles(source, pictures, found),
        );
    const styles = new Map(sources.map((source) => [source, readSheet(source)]));
    const sheets = sources.filter((source) => !isWidget(source)).map((source) => styles.get(source)!);
    // A changed shared sheet gives a new object here, which compiles every template again. A
    // change in a widget's own sheet reaches only the template of that widget.
    const shared = cache.get('shared', sheets, problems, () => joinStyles(sheets));

    /** Compiles a template. The result includes the keyframes that it uses from shared sheets. */
    const writeTemplate = (source: Source, sheet: Styles) => {
        const file = fileOf(source, 'tpl');
        const depends = [source.tpl, source.ts, sheet, pictures, shared, widgets];
        return cache.get(file, depends, problems, (found) => {
            // The compiler adds shared keyframes to `own`. Without the copy they would end up in
            // the cached `sheet` and stay there after the template stopped using them.
            const own = { ...sheet, keyframes: { ...sheet.keyframes } };
            const warn = (line: number, message: string) => found.add(file, line, message);
            const code = found.guard(file, () => compileTemplate(source, { pictures, own, shared, widgets, warn }));
            // `guard` reports the error last, after any warnings of the compiler, so the last
            // entry is the reason why `code` is undefined.
            const text = defineTemplate(`${source.path}.tpl`, code ?? broken(describe(found.list.at(-1)!)));
            return { text, keyframes: own.keyframes };
        });
    };

    for (const source of sources) {
        const { path, cfg, tpl } = source;
        // The first folder names the package: `app_a/widget/tips/tips` goes to `app_a`.
        const folder = path.split('/')[0];
        const target = packages.get(folder) ?? new Package();
        packages.set(folder, target);
        const own = styles.get(source)!;
        const sheet = `${path}.wcss`;
        // A widget's classes are hashed with a seed from the path of its sheet, so `.title` in two
        // widgets has two seeds. Shared classes use seed 0, which doesn't depend on the sheet.
        const seed = isWidget(source) ? murmurhash3_32s(sheet, 0) : 0;
        for (const [name, texts] of own.classes) target.classes.push([murmurhash3_32s(name, seed), texts]);
        // Shared keyframes aren't written here; they reach a package through the templates that
        // use them.
        if (!isWidget(source)) continue;
        if (cfg !== undefined) {
            const config = problems.guard(fileOf(source, 'cfg'), () => readConfig(source, groups, pictures));
            target.widgets[`${path}.cfg`] = config ?? {};
        }
        const template = tpl === undefined ? undefined : writeTemplate(source, own);
        if (template) target.templates.push(template.text);
        const { keyframes } = template ?? own;
        const isAnimated = Object.keys(keyframes).length > 0;
        if (isAnimated) target.sheets[sheet] = { anim: keyframes };
        target.widgets[`${path}.widget`] = filesOf(source, isAnimated);
    }
    for (const script of scripts) {
        cache.get(script.file, [script.text, widgets], problems, (found) => checkScreens(script, widgets, found));
    }
    return { packages, problems };
}

/** Returns the same object until the file changes, which keeps cached results valid. */
export const readPictures = (file: string) => {
    const text = readFileSync(file, 'utf8');
    return cache.get('pictures', [text], new Problems(), () => new Pictures(JSON.parse(text)['psd/imgmap.cfg']));
};

const minify = async (template: string) =>
    (await transform(template, { minify: true, target: 'es2020', charset: 'utf8' })).code;

export async function make(job: Job) {
    const pictures = readPictures(join(job.made('pictures'), PICTURES));
    const { packages, problems } = makeWidgets(readSources(), pictures, readScripts());
    for (const problem of problems.list) job.warn(describe(problem));
    for (const [name, { widgets, sheets, classes, templates }] of packages) {
        // The text itself is the key, so `depends` can be empty. The cache holds the promise, so
        // equal templates share one run, and `Promise.all` keeps their order whichever ends first.
        const scripts = templates.map((text) => cache.get(text, [], problems, () => minify(text)));
        await job.write(`${name}/templates.js`, (await Promise.all(scripts)).join(''));
        await job.write(`${name}/combine.widcfg`, JSON.stringify(widgets));
        await job.write(`${name}/combine.kcss`, JSON.stringify(sheets));
        await job.write(`${name}/combine.dcss`, encodeClassSheet(classes));
    }
}
