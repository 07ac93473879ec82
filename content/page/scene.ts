// The splash screen that is shown while the game loads: the school from the front, on a sunny morning.
import { children, shadows } from './children';
import { box, layer, oval, paints, shade, shape, white } from './draw';
import { bush, cloud, fence, flowers, ground, tree } from './garden';
import { school, schoolLife } from './school';

/**
 * From back to front: shadow, white outline, brown edge, then the letters. A stroke is centred on
 * the outline of the glyph, so a width of 44 shows 22 units outside it. The widths must shrink
 * towards the front, or a layer would hide the one behind it.
 */
const titleLayers = [
    { dy: 12, fill: shade, stroke: shade, width: 46, opacity: 0.3 },
    { dy: 0, fill: white, stroke: white, width: 44, opacity: 1 },
    { dy: 5, fill: '#B35412', stroke: '#B35412', width: 15, opacity: 1 },
    { dy: 0, fill: 'url(#letters)', stroke: 'none', width: 0, opacity: 1 },
];

const title = (text: string, y: number) =>
    titleLayers
        .map(({ dy, fill, stroke, width, opacity }) =>
            shape('text', { class: 'title', x: 515, y: y + dy, fill, stroke, 'stroke-width': width, opacity }, text),
        )
        .join('');

/**
 * The page size that `layer` divides by, so such a layer fills its container.
 */
const whole = [0, 0, 1024, 1920];

/**
 * The gradients are defined once, here. Other layers are separate SVGs but share the document, so
 * their `url(#…)` fills find these ids; without this entry they would have no paint.
 */
const sky = [
    shape('defs', {}, paints.join('')),
    box(-400, -100, 1824, 1300, 'url(#sky)'),
    oval(856, 388, 190, 190, '#FFF6C9', { opacity: 0.35 }),
    oval(856, 388, 126, 126, '#FFF6C9', { opacity: 0.6 }),
    oval(856, 388, 74, 74, 'url(#sun)'),
];

/**
 * Painted in this order: the first two trees stand behind the school, and the rest in front of it.
 * The shadows follow the ground they fall on.
 */
const grounds = [
    ground,
    tree(60, 1176, 1.02, 'leaf'),
    tree(978, 1180, 1.08, 'leaf'),
    school,
    fence(-400, 404),
    fence(620, 1424),
    tree(-40, 1300, 1.3, 'blossom'),
    tree(152, 1282, 0.98, 'blossom'),
    tree(884, 1288, 1.06, 'blossom'),
    tree(1070, 1330, 1.3, 'leaf'),
    bush(322, 1262, 0.9),
    bush(706, 1262, 0.9),
    flowers(110, 1372, 8, 27),
    flowers(726, 1372, 8, 27),
    tree(20, 1700, 1.5, 'leaf'),
    tree(1012, 1726, 1.56, 'blossom'),
    bush(196, 1660, 1.2),
    bush(846, 1592, 1),
    ...shadows,
    title('希望小学', 280),
];

/**
 * Order sets the depth: clouds pass in front of the sun but behind trees and school, and the
 * children cover everything else.
 */
export const scene = [
    layer('part', whole, sky.join('')),
    cloud(470, 0.9, 90, 12),
    cloud(610, 0.62, 120, 84),
    cloud(360, 0.7, 105, 60),
    layer('part', whole, grounds.join('')),
    ...schoolLife,
    ...children,
].join('');
