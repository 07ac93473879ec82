/**
 * Position on the ground: x points east, z south. In a room's plan, positions are relative to the room's root, except
 * `roots` (world coordinates) and those in a piece's `places` (relative to the piece).
 */
export type Spot = [x: number, z: number];
export type Box = [west: number, north: number, east: number, south: number];
export type Facing = 'n' | 'e' | 's' | 'w';
export type Side = 'north' | 'east' | 'south' | 'west';

/** A place where a character stands or sits to use something. */
export interface Place {
    at: Spot;
    /** Activity of a character that uses the place: a `cfgState` of the table `behavior_duration`. */
    use: string;
    face: Facing;
    /** Whether the place reacts when a character steps onto it. */
    listen: boolean;
}

export interface Piece {
    name: string;
    /** Name of the model file, or empty. Those of upgraded pieces end with _2 and _3. */
    model: string;
    /** Prefab id that saved schools contain, if it isn't the usual one. */
    pid?: string;
    /** Position of the node. If the piece has a `use`, this is also the user's place. */
    at: Spot;
    y: number;
    /** Degrees about y: 0 looks south, 90 east, 180 north, -90 west. */
    turn: number;
    /**
     * When the piece appears. bought: once the player buys it; room: with the room; staff: while its employee works
     * there; fixed: always, as part of the room.
     */
    comes: 'bought' | 'room' | 'staff' | 'fixed';
    /** Whether the piece is selected by default when the room's upgrade list opens. */
    first: boolean;
    use?: Omit<Place, 'at'>;
    /** Named places beside the piece; places don't turn with it. */
    places: Record<string, Place>;
    /** Effect that plays on the piece, such as the notes that rise from a television. */
    effect?: string;
}

export interface Door {
    name: string;
    at: Spot;
    width: number;
    /** Whether the door can open and close. Otherwise, it is an open passage. */
    leaf: boolean;
}

export interface InnerWall {
    from: Spot;
    to: Spot;
    height: number;
}

export interface RoomPlan {
    /** Prefab id; rooms of the same shape share one. */
    id: string;
    /** Position in the world of every room with this shape, by the room's name. */
    roots: Record<string, Spot>;
    /** Centre lines of the outer walls. */
    outline: Box;
    floor: 'planks' | 'tiles' | 'concrete' | 'lawn' | 'pitch';
    /** Gardens and pitches have low borders all round instead of two high walls. */
    open: boolean;
    /** Whether people walk inside. */
    walkable: boolean;
    doors: Door[];
    /** Middles of the windows in the two high walls: x along the north wall, z along the east wall. */
    windows: { north: number[]; east: number[] };
    innerWalls: InnerWall[];
    pieces: Piece[];
    /** Position of the bubble that shows a vacancy in this room. */
    recruitTip?: [x: number, y: number, z: number];
    /** Position of the sign while the room is for sale. */
    lockSign?: Spot;
    /** Model of the glow at night. */
    light?: string;
    /**
     * Points where characters begin to look for a free place here. Each becomes the event point `<room>_<name>_start`.
     */
    starts?: Record<string, Spot>;
    /** Places for a stroll in the break. */
    stroll?: Spot[];
}

type Loose<T, K extends keyof T> = Omit<T, K> & Partial<Pick<T, K>>;

export function room(
    id: string,
    plan: Loose<Omit<RoomPlan, 'id'>, 'open' | 'walkable' | 'doors' | 'windows' | 'innerWalls' | 'pieces'>,
): RoomPlan {
    return {
        id,
        open: false,
        walkable: true,
        doors: [],
        windows: { north: [], east: [] },
        innerWalls: [],
        pieces: [],
        ...plan,
    };
}

type PlaceNote = Loose<Place, 'listen'>;
type PieceNote = Partial<Omit<Piece, 'name' | 'model' | 'at' | 'use' | 'places'>> & {
    use?: Omit<PlaceNote, 'at'>;
    places?: Record<string, PlaceNote>;
};

export function piece(name: string, model: string, at: Spot, note: PieceNote = {}): Piece {
    const { use, places = {}, ...rest } = note;
    return {
        name,
        model,
        at,
        y: 0,
        turn: 0,
        comes: 'bought',
        first: false,
        ...rest,
        ...(use && { use: { listen: false, ...use } }),
        places: Object.fromEntries(Object.entries(places).map(([key, place]) => [key, { listen: false, ...place }])),
    };
}

export function door(name: string, at: Spot, width: number, leaf = width === 1): Door {
    return { name, at, width, leaf };
}

/** Returns the name with a two-digit number, which is 01 for index 0. */
export const numbered = (name: string, index: number) => `${name}${String(index + 1).padStart(2, '0')}`;
