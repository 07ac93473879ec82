import { filesBelow, readOnce } from '../build/sources';

/** A widget or a shared style sheet. Contains the text of its files, whose names differ only in the extension. */
export interface Source {
    /** Path without extension. */
    file: string;
    /** Path in the game, without "src/" and extension. */
    path: string;
    tpl?: string;
    wcss?: string;
    cfg?: string;
    /** Text of the TypeScript file, if there is one. */
    ts?: string;
}

export type Ending = 'tpl' | 'wcss' | 'cfg' | 'ts';
const endings = /\.(tpl|wcss|cfg)$/;

/** Returns the path of one of the widget's files. */
export const fileOf = (source: Source, ending: Ending) => `${source.file}.${ending}`;

const readText = readOnce((content) => content.toString());

/** Returns all widgets and style sheets below a folder. */
export function readSources(folder = 'src'): Source[] {
    const sources = new Map<string, Source>();
    for (const file of filesBelow(folder).filter((name) => endings.test(name))) {
        const [, ending] = endings.exec(file)!;
        const base = file.replace(endings, '');
        const source: Source = sources.get(base) ?? { file: base, path: base.replace(/^src\//, '') };
        source[ending as Ending] = readText(file);
        sources.set(base, source);
    }
    for (const source of sources.values()) {
        source.ts = readText(fileOf(source, 'ts'));
    }
    return [...sources.values()].sort((a, b) => (a.path < b.path ? -1 : 1));
}

export const nameOf = ({ path }: Source) => path.replaceAll('/', '-');

/** Whether the source is a widget. One without a template shows the images that its configuration lists. */
export const isWidget = (source: Source) => source.tpl !== undefined || source.cfg !== undefined;
