import { type ChildProcess, fork } from 'node:child_process';
import type { BuildNews } from '../tools/build/main';
import type { Service } from './service';

/** Builds the game and, from then on, again after each edit. Works in a process of its own, so the game goes on. */
export class BuildService implements Service {
    readonly name = 'build';
    private builder?: ChildProcess;

    constructor(
        private readonly site: string,
        private readonly onChange: (changed: string[]) => void,
    ) {}

    start() {
        const builder = fork('tools/build/main.ts', ['--watch', '--site', this.site], {
            execArgv: ['--import', 'tsx'],
        });
        this.builder = builder;
        return new Promise<void>((done, fail) => {
            builder.once('message', () => {
                done();
                builder.on('message', (news) => {
                    const { changed } = news as BuildNews;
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
