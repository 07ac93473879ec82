/** Layers, named after folders in src/. Code may only import from its own layer and those before it. */
const layers = [
    'engine',
    'zu_sys',
    'zu_utils',
    'zu_gui',
    'zu_pt',
    'zu_common',
    'app_a',
    'zu_babylon',
    'app_b',
    'app_c',
];

/** Folders that belong to another layer than their package. */
const exceptions: Record<string, string> = {
    'app_c/ecs': 'app_b',
    'app_c/cfg': 'app_b',
    'app_c/task/tool': 'app_b',
    'app_c/widget/tool': 'app_b',
    'zu_common/mix_render': 'zu_babylon',
};

const layerOf = (module: string) => {
    const folder = Object.keys(exceptions).find((name) => module.startsWith(`${name}/`));
    return layers.indexOf(folder ? exceptions[folder] : module.split('/')[0]);
};

/** Returns all imports from later layers. Type-only imports don't count, since the build removes them. */
export const wrongImports = (modules: Iterable<{ name: string; dependencies: string[] }>): string[] =>
    [...modules].flatMap(({ name, dependencies }) =>
        layerOf(name) < 0
            ? []
            : dependencies
                  .filter((dependency) => layerOf(dependency) > layerOf(name))
                  .map((other) => `${name} imports ${other}`),
    );
