import { type ChildProcess, fork } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import type { BuildMessage } from '../tools/build/main';
import type { Service } from './service';

/** Builds the game in a process of its own, so that the server stays responsive. */
export class BuildService implements Service {
    readonly name = 'build';
    private builder?: ChildProcess;

    constructor(
        private readonly site: string,
        /** Whether to build again after each edit. Otherwise the process ends after the first build. */
        private readonly isWatching: boolean,
        private readonly onChange: (changed: string[]) => void,
    ) {}

    start() {
        // Fails before the build, not after it, if the folder can't be created.
        mkdirSync(this.site, { recursive: true });
        const builder = fork('tools/build/main.ts', ['--site', this.site, ...(this.isWatching ? ['--watch'] : [])], {
            execArgv: ['--import', 'tsx'],
        });
        this.builder = builder;
        return new Promise<void>((done, fail) => {
            builder.once('message', () => {
                done();
                builder.on('message', (news) => {
                    const { changed } = news as BuildMessage;
                    if (changed.length) this.onChange(changed);
                });
            });
            builder.once('exit', (code) => fail(new Error(`the build ended with code ${code}`)));
        });
    }

    stop() {
        this.builder?.removeAllListeners('exit');
        this.builder?.kill();
    }
}
