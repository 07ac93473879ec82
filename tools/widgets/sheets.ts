import { Animation } from 'zu_gui/engine/animation_tools';
import type { StyleTexts } from 'zu_gui/engine/class_file';
import type { Pictures } from '../pictures/table';
import type { Problems } from './problems';
import { type Declaration, parseSheet } from './sheet';
import { fileOf, type Source } from './sources';
import { readDeclaration } from './styles';

/** The styles of a source, in the form that the GUI reads. */
export interface Styles {
    classes: Map<string, StyleTexts>;
    /** Animations by class. A class can't start one, so the build adds it to the style of its elements. */
    animations: Map<string, string>;
    keyframes: Record<string, Animation>;
}

/** Reads the sheet of a source. Reports invalid declarations and leaves them out. */
export function readStyles(source: Source, pictures: Pictures, problems: Problems): Styles {
    const styles: Styles = { classes: new Map(), animations: new Map(), keyframes: {} };
    const file = fileOf(source, 'wcss');
    const sheet = source.wcss === undefined ? undefined : problems.guard(file, () => parseSheet(source.wcss!));
    if (!sheet) return styles;
    const read = (declaration: Declaration) => problems.guard(file, () => readDeclaration(declaration, pictures)) ?? [];
    for (const [name, declarations] of sheet.classes) {
        const { animation, ...texts } = Object.fromEntries(declarations.flatMap(read)) as StyleTexts;
        styles.classes.set(name, texts);
        if (animation) styles.animations.set(name, animation);
    }
    for (const [name, frames] of sheet.keyframes) {
        const played = new Animation(name);
        for (const { progress, declarations } of frames) {
            for (const [property, text] of declarations.flatMap(read)) played.add(progress, property, text);
        }
        styles.keyframes[name] = played;
    }
    return styles;
}
