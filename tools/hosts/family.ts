/** Returns the entries of a font's `name` table: family, style, full name and PostScript name. */
const nameIds = (family: string): [id: number, name: string][] => [
    [1, family],
    [2, 'Regular'],
    [4, family],
    [6, family.replace(/[^\w-]/g, '')],
];

const windows = 3;
const unicode = 1;
const english = 0x409;

const makeNames = (family: string) => {
    const names = nameIds(family).map(([id, name]) => ({ id, text: Buffer.from(name, 'utf16le').swap16() }));
    const head = Buffer.alloc(6 + 12 * names.length);
    head.writeUInt16BE(names.length, 2);
    head.writeUInt16BE(head.length, 4);
    let from = 0;
    for (const [i, { id, text }] of names.entries()) {
        const fields = [windows, unicode, english, id, text.length, from];
        fields.forEach((field, n) => {
            head.writeUInt16BE(field, 6 + 12 * i + 2 * n);
        });
        from += text.length;
    }
    return Buffer.concat([head, ...names.map(({ text }) => text)]);
};

const sumOf = (table: Buffer) => {
    let sum = 0;
    for (let at = 0; at < table.length; at += 4) sum = (sum + table.readUInt32BE(at)) >>> 0;
    return sum;
};

const pad = (table: Buffer) => Buffer.concat([table, Buffer.alloc(-table.length & 3)]);

/** Returns a TrueType font with another family name: some hosts only register a font under the name in its file. */
export const renameFamily = (font: Buffer, family: string): Buffer => {
    const count = font.readUInt16BE(4);
    const tables = Array.from({ length: count }, (_, i) => {
        const at = 12 + 16 * i;
        const from = font.readUInt32BE(at + 8);
        const tag = font.toString('latin1', at, at + 4);
        return {
            tag,
            data: tag === 'name' ? makeNames(family) : font.subarray(from, from + font.readUInt32BE(at + 12)),
        };
    });
    const head = Buffer.alloc(12 + 16 * count);
    font.copy(head, 0, 0, 12);
    let from = head.length;
    for (const [i, { tag, data }] of tables.entries()) {
        const at = 12 + 16 * i;
        head.write(tag, at, 'latin1');
        head.writeUInt32BE(sumOf(pad(data)), at + 4);
        head.writeUInt32BE(from, at + 8);
        head.writeUInt32BE(data.length, at + 12);
        from += pad(data).length;
    }
    return Buffer.concat([head, ...tables.map(({ data }) => pad(data))]);
};
