import { emoji } from './emoji';
import { items } from './items';
import { drawing, type FrameAnimation, film, type Picture, sticker } from './picture';
import { disc, group, shape } from './svg';

const wave = (share: number, height: number) => Math.sin(share * 2 * Math.PI) * height;

/** Applies an SVG transform to an image, around its middle. */
const transformed = ({ width, height, svg }: Picture, change: string): Picture => {
    const middle = `${width / 2} ${height / 2}`;
    return drawing(
        width,
        height,
        group({ transform: `translate(${middle}) ${change} translate(-${middle.replace(' ', ' -')})` }, svg),
    );
};

const still = (source: string) => sticker(emoji(source), { size: 148, pad: 26 });
const moon = still('crescent-moon');
const glasses = still('sunglasses');
const hurry = still('fast-forward-button');

/** Rings that spread from the point that the player should tap. */
const ripple = (share: number) =>
    drawing(
        160,
        160,
        ...[share, (share + 0.5) % 1].map((one) =>
            disc(80, 80, 14 + one * 60, 'none', {
                stroke: '#FFE06A',
                'stroke-width': 10 * (1 - one) + 1,
                'stroke-opacity': 1 - one,
            }),
        ),
    );

const spark = (share: number) =>
    drawing(
        240,
        240,
        ...Array.from({ length: 8 }, (_, i) =>
            shape('ellipse', {
                ...{ cx: 120, cy: 120 - 40 - share * 56, rx: 7 * (1 - share) + 1, ry: 22 * (1 - share) + 1 },
                ...{ fill: '#FFF3B8', transform: `rotate(${i * 45} 120 120)` },
            }),
        ),
    );

/** Frame animations for all screens but the loading screen. */
export const played: Record<string, FrameAnimation> = {
    /** A spinning coin. No frame shows it exactly from its edge, where it would vanish. */
    moneyAnim: film(900, 8, (share) =>
        transformed(items.coin, `scale(${Math.cos((share + 1 / 16) * 2 * Math.PI).toFixed(3)} 1)`),
    ),
    moonAnim: film(1600, 8, (share) => transformed(moon, `rotate(${wave(share, 10).toFixed(1)})`)),
    eyeglassesAnim: film(1200, 8, (share) => transformed(glasses, `translate(0 ${wave(share, 7).toFixed(1)})`)),
    quickAnim: film(700, 6, (share) => transformed(hurry, `translate(${wave(share, 8).toFixed(1)} 0)`)),
    tipsEffectAnim: film(900, 8, ripple),
    flashAnim: film(700, 8, spark),
};
