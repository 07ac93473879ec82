declare module 'subset-font' {
    interface Options {
        targetFormat?: 'sfnt' | 'woff' | 'woff2' | 'truetype';
    }
    /** The font with only the characters of `text`. */
    export default function subsetFont(font: Buffer, text: string, options?: Options): Promise<Buffer>;
}
