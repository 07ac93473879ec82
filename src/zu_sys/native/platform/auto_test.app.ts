import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask } from 'zu_sys/native_impl/util/facade.app';

const { AutoTest } = Native;

/** A test that the app's harness wants to be run. */
interface Script {
    nameValuePairs: { query: string; attrNamesStr: string; id: number };
}

export const isEnable = ask(AutoTest, 'isEnable', Boolean);

export const getAttr = async (query: string, names: string, id: number) => {
    await AutoTest.init();
    const tellOf = (outcome: string) => (reason?: unknown) =>
        console.log(`============= autotest getAttr callback ${outcome}`, reason);
    AutoTest.getAttr(query, names, id, tellOf('ok'), tellOf('err'));
};

export const registerRunScript = async (
    query: string,
    names: string,
    runner: (query: string, names: string, id: number) => unknown,
) => {
    await AutoTest.init();
    AutoTest.registerRunScript(
        query,
        names,
        (script) => {
            const { nameValuePairs: asked } = script as Script;
            runner(asked.query, asked.attrNamesStr, asked.id);
        },
        (reason) => console.log('============= autotest, runScript error, msg =', reason),
    );
};
