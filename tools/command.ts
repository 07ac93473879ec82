import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type ParseArgsConfig, parseArgs } from 'node:util';
import type { Run } from './build/run';

/** Ends the process with a message for the user instead of a stack trace. */
export const fail = (message: string): never => {
    console.error(message);
    process.exit(1);
};

/** Reads the options of a command. A mistyped one ends the process with a list of the valid ones. */
export const readOptions = <T extends NonNullable<ParseArgsConfig['options']>>(options: T) => {
    try {
        return parseArgs({ options }).values;
    } catch (error) {
        const names = Object.keys(options).map((name) => `--${name}`);
        const [reason] = (error as Error).message.split(/\.?\n/);
        return fail(`${reason}. Valid options, which npm expects after "--": ${names.join(', ')}.`);
    }
};

/** Ends the process if the build can't replace generated files, because another user, such as root, owns them. */
export const checkOwner = (site: string) => {
    const user = process.getuid?.();
    const made = '.cache/made';
    const runs = existsSync(made) ? readdirSync(made).map((name) => join(made, name)) : [];
    const foreign = ['.cache', site, ...runs].find((path) => existsSync(path) && statSync(path).uid !== user);
    if (user && foreign) {
        fail(`${foreign} belongs to another user, perhaps since a start as root. Run: sudo chown -R "$(id -un)" .`);
    }
};

/** Logs each part of the game that has been built. Parts without changes are ready at once and aren't logged. */
export const logProgress = (runs: Run[]) => {
    let finished = 0;
    return Promise.all(
        runs.map(async ({ made }) => {
            const part = await made;
            finished++;
            if (part.time && !part.error) console.log(`Built ${part.name} (${finished} of ${runs.length})`);
            return part;
        }),
    );
};
