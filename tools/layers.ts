/** From left to right: code imports only from its own floor and from those before it. */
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

/** Folders that live one floor off their name. */
const moved: Record<string, string> = {
    'app_c/ecs': 'app_b',
    'app_c/cfg': 'app_b',
    'app_c/task/tool': 'app_b',
    'app_c/widget/tool': 'app_b',
    'zu_common/mix_render': 'zu_babylon',
};

const layerOf = (module: string) => {
    const folder = Object.keys(moved).find((name) => module.startsWith(`${name}/`));
    return layers.indexOf(folder ? moved[folder] : module.split('/')[0]);
};

/** Every import that goes to a floor on the right. Imports of types alone don't count: they vanish in the build. */
export const wrongImports = (modules: Iterable<{ name: string; dependencies: string[] }>): string[] =>
    [...modules].flatMap(({ name, dependencies }) =>
        layerOf(name) < 0
            ? []
            : dependencies.filter((need) => layerOf(need) > layerOf(name)).map((need) => `${name} imports ${need}`),
    );
