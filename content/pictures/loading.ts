/*
 * Draws a morning scene with the school, a running student and the parts of a progress bar.
 * `runner` turns a phase of the run into one picture; `film` calls it for each frame, while
 * `loadingPictures` also takes a single still from it. All of this is built once, when the module
 * is imported.
 */
import { paints } from 'content/page/draw';
import { bush, fence, flowers, ground, tree } from 'content/page/garden';
import { school } from 'content/page/school';
import { lettering } from './lettering';
import { head, students } from './people';
import { drawing, type FrameAnimation, film, type Picture, rimFilter } from './picture';
import { box, disc, group, line, path, shape } from './svg';

const letteringOfSign =
    '<style>.sign{font-family:Title;font-size:41px;text-anchor:middle;fill:#FFFDF6;letter-spacing:3px}</style>';

/**
 * The list runs from back to front, since later SVG elements cover earlier ones; a fence moved to
 * the end would hide the blossom trees and flowers.
 */
const morning = [
    letteringOfSign + shape('defs', {}, paints.join('')),
    box(0, 0, 1024, 1300, 'url(#sky)'),
    disc(856, 388, 150, '#FFF6C9', { 'fill-opacity': 0.5 }) + disc(856, 388, 74, 'url(#sun)'),
    ...[ground, tree(60, 1176, 1.02, 'leaf'), tree(978, 1180, 1.08, 'leaf'), school],
    ...[fence(-400, 404), fence(620, 1424)],
    ...[tree(-40, 1300, 1.3, 'blossom'), tree(152, 1282, 0.98, 'blossom'), tree(884, 1288, 1.06, 'blossom')],
    ...[tree(1070, 1330, 1.3, 'leaf'), bush(322, 1262, 0.9), bush(706, 1262, 0.9)],
    ...[flowers(110, 1372, 8, 27), flowers(726, 1372, 8, 27)],
];

/** A running student. `share` is the phase of the run, from 0 to 1. */
function runner(share: number): Picture {
    // Phases 0 and 1 give the same angle, so the run loops without a jump. At 0.25 the swing peaks
    // at 24 degrees, which turns a leg by 36 and an arm by 43.2.
    const swing = Math.sin(share * 2 * Math.PI) * 24;
    const leg = (side: number) =>
        group(
            { transform: `rotate(${swing * side * 1.5} 128 186)` },
            line('M128 186V216', '#43509A', 18),
            line('M128 226h10', '#FF6B57', 16),
        );
    const arm = (side: number) =>
        group({ transform: `rotate(${swing * side * 1.8} 128 150)` }, line('M128 152l10 28', '#FFFDF6', 15));
    // The absolute value gives two bounces per cycle: the body is 8 units up at phases 0 and 0.5,
    // when the limbs hang straight, and down at 0.25 and 0.75, when they spread widest.
    const height = -Math.abs(Math.cos(share * 2 * Math.PI)) * 8;
    const figure = group(
        { transform: `translate(0 ${height})` },
        ...[
            leg(-1),
            arm(-1),
            box(88, 138, 30, 46, '#FF6B57', 12),
            path('M106 138h44l6 54h-54z', '#4C8AF0'),
            leg(1),
            arm(1),
        ],
        group({ transform: 'translate(132 84) scale(.72)' }, head({ ...students[0], mood: 'glad' })),
    );
    const size = 150;
    const framed = `${rimFilter(7, 4)}<g filter="url(#rim)">${figure}</g>`;
    return drawing(size, size, `<svg width="${size}" height="${size}" viewBox="0 0 256 256">${framed}</svg>`);
}

const puff = group({}, disc(40, 44, 20, '#FFFDF6'), disc(64, 38, 26, '#FFFDF6'), disc(88, 46, 18, '#FFFDF6'));

export const loadingPictures: Record<string, Picture> = {
    logo: lettering('希望小学', 152),
    jiazai_mod_student03: runner(0.12),
    jiazai_yanwu: drawing(128, 72, puff),
    jiazai_degree_of_completion: drawing(
        40,
        40,
        box(0, 0, 40, 40, '#FFBD2B', 20),
        box(8, 6, 24, 8, '#FFF', 4, { 'fill-opacity': 0.5 }),
    ),
    jiazai_degree_of_completion2: drawing(40, 40, box(0, 0, 40, 40, '#ECD9B4', 20)),
    /** The frame of the progress bar, with a hole for its filling. */
    jiazai_bg: drawing(
        1024,
        52,
        box(5, 5, 1014, 42, 'none', 21, { stroke: '#5C3A21', 'stroke-opacity': 0.3, 'stroke-width': 10 }),
        box(4, 4, 1016, 42, 'none', 21, { stroke: '#FFFDF6', 'stroke-width': 8 }),
    ),
};

/**
 * Eight frames in 640 ms last 80 ms each. Their phases go from 0 to 0.875; phase 1 is left out
 * because it would repeat the first frame.
 */
export const loadingFilms: Record<string, FrameAnimation> = { runAnim: film(640, 8, runner) };

/** Background of the loading screen. It has no transparent pixels, so it is saved as JPEG. */
export const scenery: Record<string, Picture> = { bg: drawing(1024, 1920, ...morning) };
