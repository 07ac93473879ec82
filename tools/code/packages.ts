/** The game's packages in the order in which they load. Each becomes one bundle. */
export const packages = ['zu_sys', 'zu_utils', 'zu_gui', 'zu_common', 'zu_pt', 'app_a', 'zu_babylon', 'app_b', 'app_c'];

/** Module folders outside the packages that belong to one of them; all others go where they are first needed. */
export const homes: Record<string, string> = { boot: 'zu_sys', game_env: 'zu_sys' };

export const packageOf = (module: string) => {
    const folder = module.split('/')[0];
    return packages.includes(folder) ? folder : homes[folder];
};
