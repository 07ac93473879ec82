/**
 * Keeps a table from names to timing functions, which `Init` fills and `mathCall` reads.
 */
type Timing = (share: number) => number;

/** Timing functions of animations, by name. */
export class MathTools {
    private static functions = new Map<string, Timing>();

    static Init() {
        MathTools.register('linear', (share) => share);
        MathTools.register('sin', Math.sin);
        MathTools.register('step', Math.floor);
    }

    static register(name: string, timing: Timing) {
        MathTools.functions.set(name, timing);
    }

    /**
     * Unknown names are treated as linear; before `Init`, the share is returned unchanged, which
     * gives the same result.
     */
    static mathCall(name: string, share: number): number {
        const timing = MathTools.functions.get(name) ?? MathTools.functions.get('linear');
        return timing ? timing(share) : share;
    }
}
