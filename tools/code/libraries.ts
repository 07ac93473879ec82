import { readFileSync } from 'node:fs';
import { type BuildOptions, build, type Plugin } from 'esbuild';
import { register } from './bundle';

/**
 * Returns the family of a package, such as "@babylonjs", "@noble/hashes" or "mqtt". Packages of one family share
 * modules, so they are bundled together.
 */
export const familyOf = (name: string) => /^(@noble\/)?[^/]+/.exec(name)![0];

/** Returns the path of a family's library in the package `home`, without extension. */
export const libraryPath = (home: string, family: string) =>
    `${home}/library/${family.replace('@', '').replace('/', '-')}`;

// Parts of the 3D engine that this game never uses: for WebGPU, physically based materials and rare texture formats.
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

/** Returns the cache key of a bundle. It changes with the imported modules, the options and the package versions. */
export const libraryKey = (names: string[]) =>
    [...names, ...unused, JSON.stringify(options), readFileSync('package-lock.json', 'utf8')].join();

/** Bundles the modules of one family that the game imports. Exports them as a list, in the order of `names`. */
export const bundleLibrary = async (names: string[]) => {
    const parts = names.map((name, i) => `import * as part${i} from ${JSON.stringify(name)};`);
    const contents = `${parts.join('\n')}\nexport const parts = [${names.map((_, i) => `part${i}`)}];`;
    const stdin = { contents, resolveDir: '.' };
    const result = await build({ ...options, stdin, write: false, plugins: [leaveOutUnused] });
    return result.outputFiles[0].text;
};

/**
 * Returns a script that registers the bundle as one module, and each imported path as a module that exports its part of
 * the bundle.
 */
export const registerLibrary = (family: string, names: string[], code: string) => {
    const whole = `${family}/*`;
    const [start, end] = register(whole, []);
    const parts = names.flatMap((name, i) => {
        const [before, after] = register(name, [whole]);
        return [before, `Object.assign(exports, import0.parts[${i}]);`, after];
    });
    return [start, code, 'exports.parts = module.exports.parts;', end, ...parts, ''].join('\n');
};
