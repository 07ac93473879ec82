import type { Colour } from 'content/models/kit/colour';
import { P } from 'content/models/kit/palette';
import { join, type Shape } from 'content/models/kit/shape';
import { bind } from './bind';
import { C } from './colours';
import { type Eyes, faceOf, type Mouth } from './face';
import { beard, type Hair, hairs, moustache } from './hair';
import { type Hat, hats, type Ornament, ornaments } from './hats';
import { bareHead, glasses, sunglasses } from './head';

export interface PersonModel {
    /** Build of the skeleton, which determines the length of the limbs. */
    build: string;
    /** Set of animations: a key of `movements`. */
    moves: string;
    shape: Shape;
}

export interface HeadLook {
    hair: Hair;
    hairColour: Colour;
    skin?: Colour;
    eyes?: Eyes;
    mouth?: Mouth;
    lashes?: boolean;
    glasses?: Colour;
    sunglasses?: boolean;
    hat?: Hat;
    ornament?: Ornament;
    beard?: 'moustache' | 'full';
    /** Colour of hats, ornaments and hair bands. */
    accent?: Colour;
}

/** A head with hair, face and accessories, at this height. */
export function headOf(look: HeadLook, height: number): Shape {
    const { hair, hairColour, skin = C.skin, accent = P.coral } = look;
    const head = join(
        bareHead(skin),
        faceOf({ ...look, skin, hair: hairColour }),
        hairs[hair](hairColour, accent),
        ...(look.hat ? [hats[look.hat](accent)] : []),
        ...(look.ornament ? [ornaments[look.ornament](accent)] : []),
        ...(look.glasses ? [glasses(look.glasses)] : []),
        ...(look.sunglasses ? [sunglasses(P.ink)] : []),
        ...(look.beard ? [moustache(hairColour)] : []),
        ...(look.beard === 'full' ? [beard(hairColour)] : []),
    );
    return bind('head', head).move(0, height, 0);
}
