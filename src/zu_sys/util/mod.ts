import './loader';
import type { Exports, Module } from './loader';

/** Sets the function that runs asynchronous requests for modules and the decoding of tables. It may delay them. */
export const setModuleScheduler = (exec: (func: () => void) => void) => {
    _$zu.exec = exec;
};

export const requireAsync = (name: string): Promise<Exports> =>
    new Promise((resolve) => _$zu.require(name, (exports) => resolve(exports)));

export const requireSync = (name: string): Exports => _$zu.require(name);

export const canUseWasm = () => _$zu.canUseWasm();

export const getModule = (name: string): Module | undefined =>
    _$zu._modules.get(canUseWasm() ? name : name.replace(/\.wasm$/, '.asm'));

export const getModuleExport = (name: string): Exports | undefined => getModule(name)?.exports;

export const setImmSuffixs = (suffixes: string[]) => {
    _$zu._immLoadSuffixs.push(...suffixes);
};
