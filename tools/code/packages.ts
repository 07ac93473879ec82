/** The game's packages, sorted by the step in which the game loads them. Each becomes one bundle. */
export const packages = ['zu_sys', 'zu_utils', 'zu_gui', 'zu_common', 'zu_pt', 'app_a', 'zu_babylon', 'app_b', 'app_c'];

/** Packages of modules in other folders. Those not listed here go into the first package that imports them. */
export const homes: Record<string, string> = { boot: 'zu_sys', game_env: 'zu_sys' };

export const packageOf = (module: string) => {
    const folder = module.split('/')[0];
    return packages.includes(folder) ? folder : homes[folder];
};
