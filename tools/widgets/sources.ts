import { filesBelow, readOnce } from '../build/sources';

/** A widget's files by their ending; all of one name, side by side. */
export interface Source {
    /** Without ending. */
    file: string;
    /** The same by which the game knows it. */
    path: string;
    tpl?: string;
    wcss?: string;
    cfg?: string;
    /** The text of its class, if it has one. */
    ts?: string;
}

export type Ending = 'tpl' | 'wcss' | 'cfg' | 'ts';
const endings = /\.(tpl|wcss|cfg)$/;

/** The file that somebody edits. */
export const fileOf = (source: Source, ending: Ending) => `${source.file}.${ending}`;

const readText = readOnce((content) => content.toString());

/** Everything below a folder that is no program. */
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

/** Shows its template, or as a set of pictures those that its configuration lists. */
export const isWidget = (source: Source) => source.tpl !== undefined || source.cfg !== undefined;
