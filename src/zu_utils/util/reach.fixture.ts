import 'zu_sys/util/loader';
import type { reach } from './reach';

/** Provides a module for `reach`, so that tests can observe the calls. */
export const provide = <Name extends Parameters<typeof reach>[0]>(
    name: Name,
    exports: Partial<ReturnType<typeof reach<Name>>>,
) => _$zu.define(name, ['require', 'exports', 'module'], (_require, own) => void Object.assign(own, exports));
