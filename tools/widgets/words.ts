/** Returns how many characters to insert, delete or replace to get from one word to the other (Levenshtein distance). */
function distance(a: string, b: string): number {
    let row = Array.from({ length: b.length + 1 }, (_, i) => i);
    for (let i = 1; i <= a.length; i++) {
        const next = [i];
        for (let k = 1; k <= b.length; k++) {
            next[k] = Math.min(row[k] + 1, next[k - 1] + 1, row[k - 1] + Number(a[i - 1] !== b[k - 1]));
        }
        row = next;
    }
    return row[b.length];
}

const FEW = 12;

/** Returns a hint about valid words: the most similar ones, or all if there are few. */
export function allowed(word: string, words: Iterable<string>): string {
    const all = [...words];
    if (!all.length) return 'there are none';
    if (all.length <= FEW) return `there are ${all.join(', ')}`;
    const near = all
        .map((one) => ({ one, far: one.includes(word) ? 1 : distance(word, one) }))
        .sort((a, b) => a.far - b.far)
        .slice(0, 4);
    return `did you mean ${near.map(({ one }) => one).join(', ')}?`;
}
