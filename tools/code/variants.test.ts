import { execFile } from 'node:child_process';
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { promisify } from 'node:util';
import { expect, it } from 'vitest';
import { filesBelow } from '../build/sources';

const ending = /\.(minigame|app|windows|canvas)\.ts$/;
const folder = '.cache/variants';

/** Exports, or members of exports, that a variant may lack, because its host doesn't need them. */
const allowedGaps: Record<string, string[]> = {
    'src/boot/versions.minigame.ts': ['requestVersion'],
    'src/zu_sys/load/down_load.minigame.ts': ['Download: downloadMap', 'Download: settled', 'Result'],
    'src/zu_sys/load/sign.minigame.ts': ['APP_VERSION_KEY', 'changeToAssetSign', 'isAssetSign'].flatMap((name) => [
        name,
        `Sign.${name}`,
    ]),
    'src/zu_sys/media/audio.minigame.ts': [
        ...['buffer', 'disconnect', 'source', 'volume'].map((name) => `AudioPlayCfg: ${name}`),
        ...['ZuAudio: buffer', 'ZuAudio.context', 'ZuAudio.contextBGM', 'ErrCode', 'InnerAudioContext'],
        ...['createInnerAudioContext', 'getAvailableAudioSources', 'setInnerAudioOption'],
    ],
    'src/zu_sys/native/base/system_info.app.ts': ['getSystemInfoSys'],
    'src/zu_sys/native/device/keyboard.minigame.ts': ['onConfirm'],
    'src/zu_sys/native/device/keyboard.windows.ts': ['onConfirm'],
    'src/zu_sys/native/device/network.minigame.ts': ['wifi', '2g', '3g', '4g', '5g', 'unknown', 'none'].map(
        (name) => `NetWrokType.${name}`,
    ),
    'src/zu_sys/render/frame.canvas.ts': ['gameFrame'],
    'src/zu_sys/store/store.minigame.ts': ['Store.createMemoryStore'],
};

/** Types that list what a variant lacks: "name" or "name.member", and "name: member" for instances of a class. */
const lacking = `
type Text<Keys> = Keys & string;
type Made<Class> = Class extends abstract new (...values: never) => infer Instance ? Instance : never;
type Lacks<Own, Plain> = {
    [Name in Text<keyof Plain>]: Name extends keyof Own
        ? | \`\${Name}.\${Text<Exclude<keyof Plain[Name], keyof Own[Name]>>}\`
          | \`\${Name}: \${Text<Exclude<keyof Made<Plain[Name]>, keyof Made<Own[Name]>>>}\`
        : Name;
}[Text<keyof Plain>];
type Missing<Own, Plain, Special> = Record<Exclude<Lacks<Own, Plain>, Special>, true>;
`;

it('each host’s variant of a module has the same exports as the plain one', async () => {
    const variants = filesBelow('src')
        .map((file) => file.replaceAll('\\', '/'))
        .filter((file) => ending.test(file) && existsSync(file.replace(ending, '.ts')));
    expect(variants.length).toBeGreaterThan(50);
    const checks = variants.map((file, i) => {
        const typeOf = (path: string) => `typeof import('../../${path.replace(/\.ts$/, '')}')`;
        const own = allowedGaps[file]?.map((name) => JSON.stringify(name)).join(' | ') ?? 'never';
        return `export const form${i}: Missing<${typeOf(file)}, ${typeOf(file.replace(ending, '.ts'))}, ${own}> = {};`;
    });
    mkdirSync(folder, { recursive: true });
    writeFileSync(`${folder}/check.ts`, lacking + checks.join('\n'));
    const include = ['check.ts', '../../src/**/*.d.ts'];
    writeFileSync(`${folder}/tsconfig.json`, JSON.stringify({ extends: '../../tsconfig.json', include }));
    const tsc = ['node_modules/typescript/bin/tsc', '--noEmit', '--pretty', 'false', '-p', folder];
    const { stdout } = await promisify(execFile)(process.execPath, tsc).catch((failed) => failed);
    const missing = String(stdout)
        .split('\n')
        .filter((line) => line.includes('check.ts('));
    expect(missing).toEqual([]);
}, 120_000);
