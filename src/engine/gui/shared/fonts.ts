/** Extent of a glyph around the pen position on the baseline, and the distance to the next pen position. */
export type Outline = { left: number; up: number; right: number; down: number; advance: number };

/** Measures characters in a CSS font, such as `400 30px "Title"`. */
export interface Ruler {
    outline(font: string, char: string): Outline;
    /** Height above and depth below the baseline. */
    fontMetrics(font: string): { ascent: number; descent: number };
}

const wide = /[\u1100-\u11ff\u2e80-\uffef]|[\ud800-\udfff]/;
const pixelsOf = (font: string) => Number.parseFloat(/([\d.]+)px/.exec(font)![1]);

/** Approximation for layout without a browser: Chinese and other wide characters are 1 em wide, others half an em. */
export const roughRuler: Ruler = {
    outline(font, char) {
        const size = pixelsOf(font);
        const advance = size * (wide.test(char) ? 1 : 0.5);
        return { left: 0, up: size * 0.9, right: advance, down: size * 0.2, advance };
    },
    fontMetrics: (font) => ({ ascent: pixelsOf(font) * 0.9, descent: pixelsOf(font) * 0.2 }),
};

/** Rounds to one of four weights: more would fill the atlas with glyphs that look almost equal. */
const weightOf = (weight: number) => (weight <= 300 ? 300 : weight < 700 ? 400 : weight < 900 ? 700 : 900);
const styles = ['', 'italic ', 'oblique '];

/** Font size at which characters are measured, once for all sizes. Scaled texts therefore keep their line breaks. */
const SAMPLE = 100;

export class Face {
    readonly ascent: number;
    readonly descent: number;
    private outlines = new Map<string, Outline>();

    constructor(
        private ruler: Ruler,
        private sources: string,
        private weight: number,
        private style: string,
    ) {
        const { ascent, descent } = ruler.fontMetrics(this.font(SAMPLE));
        this.ascent = ascent / SAMPLE;
        this.descent = descent / SAMPLE;
    }

    font(size: number) {
        return `${this.style}${this.weight} ${size}px ${this.sources}`;
    }

    /** Returns the outline as fractions of the font size. */
    outline(char: string): Outline {
        let outline = this.outlines.get(char);
        if (!outline) {
            const { left, up, right, down, advance } = this.ruler.outline(this.font(SAMPLE), char);
            outline = {
                left: left / SAMPLE,
                up: up / SAMPLE,
                right: right / SAMPLE,
                down: down / SAMPLE,
                advance: advance / SAMPLE,
            };
            this.outlines.set(char, outline);
        }
        return outline;
    }
}

/** The font families of one or more documents. */
export class Fonts {
    private families = new Map<string, string>();
    private faces = new Map<string, Face>();
    /** Incremented when fonts are added or loaded, so that texts are measured again. */
    epoch = 0;

    constructor(readonly ruler: Ruler) {}

    /** Adds a family. `sources` are CSS font names: each character uses the first font that contains it. */
    add(family: string, sources: string[]) {
        this.families.set(family, sources.map((name) => `"${name}"`).join(', '));
        this.clearFaces();
    }

    clearFaces() {
        this.faces.clear();
        this.epoch++;
    }

    face(family: string, weight: number, style: number): Face {
        const bold = weightOf(weight);
        const slope = styles[style] ?? '';
        const key = `${slope}${bold} ${family}`;
        let face = this.faces.get(key);
        if (!face) {
            const sources = this.families.get(family) ?? (family ? `"${family}"` : 'sans-serif');
            face = new Face(this.ruler, sources, bold, slope);
            this.faces.set(key, face);
        }
        return face;
    }
}
