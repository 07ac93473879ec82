/** A list in lines of so many items. */
export const inLines = <T>(items: readonly T[], length: number): T[][] =>
    Array.from({ length: Math.ceil(items.length / length) }, (_, line) =>
        items.slice(line * length, (line + 1) * length),
    );

/** Cards in lines of four, with their places in the list. The last line is filled up, so that all stand in columns. */
export function inColumns<T>(cards: readonly T[]): { index: number; card?: T }[][] {
    const empty = Array.from({ length: -cards.length & 3 }, () => undefined);
    return inLines(
        [...cards, ...empty].map((card, index) => ({ index, card })),
        4,
    );
}
