import type { Maker } from './maker';

/** The makers of the normal build, each after those in its `after`. */
export const makers: Maker[] = [
    { name: 'tables', module: 'content/make.ts' },
    { name: 'models', module: 'tools/models/make.ts', reads: ['tools/models/bake'], slow: true, sketchers: 4 },
    { name: 'people', module: 'tools/people/make.ts', slow: true, sketchers: 1 },
    { name: 'scene3d', module: 'tools/scene3d/make.ts' },
    { name: 'sounds', module: 'tools/sounds/make.ts' },
    {
        name: 'code',
        module: 'tools/code/make.ts',
        reads: ['src', 'content', 'package-lock.json'],
        ignores: /\.(tpl|wcss|cfg)$|\.(test|fixture)\.ts$/,
        warm: true,
        live: true,
    },
    {
        name: 'page',
        module: 'tools/page/make.ts',
        reads: ['content/page', 'src'],
        ignores: /\.(tpl|wcss|cfg)$/,
        warm: true,
        slow: true,
    },
    {
        name: 'fonts',
        module: 'tools/fonts/make.ts',
        reads: ['src', 'content'],
        ignores: /\.wcss$/,
        slow: true,
        sketchers: 1,
    },
    {
        name: 'pictures',
        module: 'tools/pictures/make.ts',
        reads: ['content/fonts', 'content/renders', 'content/portraits'],
        slow: true,
        sketchers: 1,
    },
    {
        name: 'licenses',
        module: 'tools/licenses/make.ts',
        reads: ['content/fonts/OFL.txt', 'tools/licenses', 'package-lock.json'],
    },
    { name: 'widgets', module: 'tools/widgets/make.ts', reads: ['src'], after: ['pictures'], warm: true },
];
