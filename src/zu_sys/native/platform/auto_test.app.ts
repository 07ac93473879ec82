/*
 * Connects the app's test harness with the game: it reports whether testing is enabled, passes
 * attribute queries to the app and runs the scripts that the app requests. The bridge or its
 * silent counterpart is chosen once, when the module loads.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';
import { inWebview } from '../util/system';
import * as silent from './auto_test';

const { AutoTest } = Native;

/** A test that the app's test harness requests. */
interface Script {
    nameValuePairs: { query: string; attrNamesStr: string; id: number };
}

/**
 * The type keeps both versions interchangeable: a missing or additional operation fails to
 * compile.
 */
const bridged: typeof silent = {
    isEnable: methodWithReply(AutoTest, 'isEnable', Boolean),

    async getAttr(query: string, names: string, id: number) {
        await AutoTest.init();
        const logOutcome = (outcome: string) => (reason?: unknown) =>
            console.log(`============= autotest getAttr callback ${outcome}`, reason);
        // The outcome only reaches the log; callers get a promise without a value.
        AutoTest.getAttr(query, names, id, logOutcome('ok'), logOutcome('err'));
    },

    async registerRunScript(query, names, runner) {
        await AutoTest.init();
        AutoTest.registerRunScript(
            query,
            names,
            (script) => {
                // The app wraps the request in `nameValuePairs`, so its fields are unpacked for
                // the runner.
                const { nameValuePairs: request } = script as Script;
                runner(request.query, request.attrNamesStr, request.id);
            },
            (reason) => console.log('============= autotest, runScript error, msg =', reason),
        );
    },
};

/** The test harness belongs to the web view, so other pages have none. */
export const { isEnable, getAttr, registerRunScript } = inWebview() ? bridged : silent;
