import { readFileSync } from 'node:fs';
import { type BuildOptions, build, type Plugin } from 'esbuild';
import { register } from './bundle';

/** Packages of one family share their insides, so they are bundled together: "@babylonjs", "@noble/hashes", "mqtt". */
export const familyOf = (name: string) => /^(@noble\/)?[^/]+/.exec(name)![0];

/** Where the library of a family lies in its package, without its ending. */
export const libraryPath = (home: string, family: string) =>
    `${home}/library/${family.replace('@', '').replace('/', '-')}`;

// Parts of the 3D engine for WebGPU, physically based materials and rare picture formats, which this game never uses.
const unused = [
    /[\\/]@babylonjs[\\/]core[\\/](ShadersWGSL[\\/]|Engines[\\/]WebGPU|Misc[\\/]brdfTextureTools)/,
    /[\\/]@babylonjs[\\/]core[\\/]Materials[\\/]Textures[\\/]Loaders[\\/](ies|dds|basis|env|hdr|ktx|tga|exr)Texture/,
    /[\\/]@babylonjs[\\/]core[\\/]Materials[\\/]PBR[\\/](pbrMaterial|openpbrMaterial)\.pure/,
    /[\\/]@babylonjs[\\/]loaders[\\/]glTF[\\/]2\.0[\\/](open)?pbrMaterialLoadingAdapter/,
];

const leaveOutUnused: Plugin = {
    name: 'leave out unused parts',
    setup(build) {
        for (const filter of unused)
            build.onLoad({ filter }, () => ({ contents: 'module.exports = {};', loader: 'js' }));
    },
};

const options: BuildOptions = {
    bundle: true,
    format: 'cjs',
    charset: 'utf8',
    platform: 'browser',
    target: 'es2020',
    minify: true,
    define: { 'process.env.NODE_ENV': '"production"', global: 'globalThis' },
    legalComments: 'eof',
    logLevel: 'silent',
};

/** The same for as long as the bundle would be. */
export const libraryKey = (names: string[]) =>
    [...names, ...unused, JSON.stringify(options), readFileSync('package-lock.json', 'utf8')].join();

/** Bundles what the game uses of one family: a script that exports the imported paths as a list. */
export const bundleLibrary = async (names: string[]) => {
    const parts = names.map((name, i) => `import * as part${i} from ${JSON.stringify(name)};`);
    const contents = `${parts.join('\n')}\nexport const parts = [${names.map((_, i) => `part${i}`)}];`;
    const stdin = { contents, resolveDir: '.' };
    const result = await build({ ...options, stdin, write: false, plugins: [leaveOutUnused] });
    return result.outputFiles[0].text;
};

/** The family is a module; each imported path is one that shows its part. */
export const registerLibrary = (family: string, names: string[], code: string) => {
    const whole = `${family}/*`;
    const [start, end] = register(whole, []);
    const parts = names.flatMap((name, i) => {
        const [before, after] = register(name, [whole]);
        return [before, `Object.assign(exports, import0.parts[${i}]);`, after];
    });
    return [start, code, 'exports.parts = module.exports.parts;', end, ...parts, ''].join('\n');
};
