import 'zu_sys/util/loader';
import type { reach } from './reach';

/** Defines a module for `reach` in a test, with these exports. */
export const provide = <Name extends Parameters<typeof reach>[0]>(
    name: Name,
    exports: Partial<ReturnType<typeof reach<Name>>>,
) => _$zu.define(name, ['require', 'exports', 'module'], (_require, own) => void Object.assign(own, exports));
