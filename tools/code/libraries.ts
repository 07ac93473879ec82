import { readFileSync } from 'node:fs';
import { build, type Plugin } from 'esbuild';

/** Packages of one family share their insides, so they are bundled together: "@babylonjs", "@noble", "mqtt". */
export const familyOf = (name: string) => name.split('/')[0];

// Parts of the 3D engine for WebGPU, physically based materials and rare picture formats, which this game never uses.
const unused = [
    /[\\/]@babylonjs[\\/]core[\\/](ShadersWGSL[\\/]|Engines[\\/]WebGPU|Misc[\\/]brdfTextureTools)/,
    /[\\/]@babylonjs[\\/]core[\\/]Materials[\\/]Textures[\\/]Loaders[\\/](ies|dds|basis|env|hdr|ktx|tga|exr)Texture/,
    /[\\/]@babylonjs[\\/]core[\\/]Materials[\\/]PBR[\\/](pbrMaterial|openpbrMaterial)\.pure/,
    /[\\/]@babylonjs[\\/]loaders[\\/]glTF[\\/]2\.0[\\/](open)?pbrMaterialLoadingAdapter/,
];

/** The same for as long as the bundle would be. */
export const libraryKey = (names: string[]) => [...names, ...unused, readFileSync('package-lock.json', 'utf8')].join();

const leaveOutUnused: Plugin = {
    name: 'leave out unused parts',
    setup(build) {
        for (const filter of unused)
            build.onLoad({ filter }, () => ({ contents: 'module.exports = {};', loader: 'js' }));
    },
};

/** Bundles what the game uses of one family. The family is a module; each imported path is one that shows its part. */
export const bundleLibrary = async (family: string, names: string[]) => {
    const parts = names.map((name, i) => `import * as part${i} from ${JSON.stringify(name)};`);
    const result = await build({
        stdin: {
            contents: `${parts.join('\n')}\nexport const parts = [${names.map((_, i) => `part${i}`)}];`,
            resolveDir: '.',
        },
        bundle: true,
        write: false,
        format: 'cjs',
        charset: 'utf8',
        platform: 'browser',
        target: 'es2020',
        minify: true,
        plugins: [leaveOutUnused],
        define: { 'process.env.NODE_ENV': '"production"', global: 'globalThis' },
        legalComments: 'eof',
        logLevel: 'silent',
    });
    const start = '["require", "exports", "module"';
    return [
        `_$zu.define("${family}/*", ${start}], (require, exports, module) => {`,
        result.outputFiles[0].text,
        'exports.parts = module.exports.parts;',
        '});',
        ...names.map(
            (name, i) =>
                `_$zu.define("${name}", ${start}, "${family}/*"], (require, exports, module, all) => ` +
                `Object.assign(exports, all.parts[${i}]));`,
        ),
        '',
    ].join('\n');
};
