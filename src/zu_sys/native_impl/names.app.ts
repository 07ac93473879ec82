import { Native } from './core/index.app';
import { NativeObject } from './core/service.app';

const folder = 'zu_sys/native_impl/';
const facade = /^zu_sys\/native\/((?:base|device|media|platform|ui|util)\/\w+)$/;

const define = (name: string, dependencies: string[], fill: (own: object, dependency: object) => void) => {
    if (_$zu._modules.get(folder + name)?.isDef) return;
    const factory = (_require: unknown, own: object, _module: unknown, dependency: object) => fill(own, dependency);
    _$zu.define(
        folder + name,
        ['require', 'exports', 'module', ...dependencies],
        factory as Parameters<typeof _$zu.define>[2],
    );
};

const methodsOf = (service: NativeObject) => {
    const own = Object.entries(service).filter(([, value]) => typeof value === 'function');
    return { ...Object.fromEntries(own), init: () => service.init(), close: () => service.close() };
};

/**
 * Defines modules for the services of the app, and aliases of the modules in the subfolders of `zu_sys/native`: scripts
 * of the app load them from `zu_sys/native_impl`.
 */
for (const [name, service] of Object.entries(Native)) {
    const exports = service instanceof NativeObject ? methodsOf(service) : { [name]: service };
    define(`core/${name === 'AutoTest' ? 'auto_test' : name.toLowerCase()}`, [], (own) => Object.assign(own, exports));
}
for (const module of [..._$zu._modules.keys()]) {
    const name = facade.exec(module)?.[1];
    if (name) define(name, [module], (own, dependency) => Object.assign(own, dependency));
}
