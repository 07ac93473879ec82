/** Splits a list into lines of `length` items. */
export const inLines = <T>(items: readonly T[], length: number): T[][] =>
    Array.from({ length: Math.ceil(items.length / length) }, (_, line) =>
        items.slice(line * length, (line + 1) * length),
    );

/**
 * Splits cards into lines of four, with their indices in the list. Fills up the last line, so that all stand in
 * columns.
 */
export function inColumns<T>(cards: readonly T[]): { index: number; card?: T }[][] {
    const empty = Array.from({ length: -cards.length & 3 }, () => undefined);
    return inLines(
        [...cards, ...empty].map((card, index) => ({ index, card })),
        4,
    );
}
