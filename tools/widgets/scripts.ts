import { filesBelow, readOnce } from '../build/sources';
import type { Problems } from './problems';
import { allowed } from './words';

/** Code that may open screens by their names. */
export interface Script {
    file: string;
    text: string;
}

const isScript = (file: string) => file.endsWith('.ts') && !/\.(test|fixture)\.ts$/.test(file);
const readText = readOnce((content) => content.toString());

export const readScripts = (): Script[] =>
    filesBelow('src')
        .filter(isScript)
        .map((file) => ({ file, text: readText(file) ?? '' }));

/** Name of a screen in quotes: the path of its files, with "-" instead of "/". */
const SCREEN = /(['"`])((?:zu|app)_\w+(?:-\w+)+)\1/g;

/** Reports screens that don't exist. A misspelt name would otherwise only fail when a player opens the screen. */
export function checkScreens({ file, text }: Script, widgets: Set<string>, problems: Problems) {
    for (const { 2: name, index } of text.matchAll(SCREEN)) {
        if (widgets.has(name)) continue;
        problems.add(
            file,
            text.slice(0, index).split('\n').length - 1,
            `there is no widget ${name}; ${allowed(name, widgets)}`,
        );
    }
}
