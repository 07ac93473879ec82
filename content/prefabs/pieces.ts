import { roomPlans } from 'content/rooms/all';
import type { Piece } from 'content/rooms/form';
import { type Attributes, type Node, type Prefab, prefab } from './rows';

/** Whether the player buys a piece or gets it with the room. */
export const isFacility = ({ comes }: Piece) => comes === 'bought' || comes === 'room';

/** Returns the id of a model or prefab for each level: `id` for the first, then `id` with _2 and _3. */
export const looks = (id: string, levels: number) =>
    Array.from({ length: levels }, (_, i) => (i === 0 ? id : `${id}_${i + 1}`));

/** Number of levels. Garden benches can't be upgraded. */
export const levelsOf = (piece: Piece) => (!isFacility(piece) || piece.model === 'par01_chair' ? 1 : 3);

const needsPrefab = (piece: Piece) => piece.use?.listen || piece.effect || Object.keys(piece.places).length > 0;

/** Returns the id of the prefab or model that the scene places for a piece. */
export function pidOf(piece: Piece): string {
    if (piece.comes === 'staff') return 'lineup_byused';
    if (!piece.model) return 'p_point';
    if (piece.pid) return piece.pid;
    return needsPrefab(piece) ? `p_${piece.name.replace(/\d+$/, '')}` : piece.model;
}

function piecePrefabs(piece: Piece): Prefab[] {
    const attributes: Attributes = {
        ...(piece.use?.listen && { listen: '1' }),
        ...(piece.effect && { effects: '1' }),
    };
    const models = looks(piece.model, levelsOf(piece));
    return looks(pidOf(piece), levelsOf(piece)).map((id, i) =>
        prefab(id, attributes, [
            // The model must come first: previews and highlights take the first suitable child.
            { name: piece.model, pid: models[i] },
            ...Object.entries(piece.places).map(
                ([name, { at, listen }]): Node => ({ name, pid: listen ? 'p_point' : 'p_mark', at: [at[0], 0, at[1]] }),
            ),
            ...(piece.effect ? [{ name: piece.effect, attributes: { effects: '1' } }] : []),
        ]),
    );
}

/** Returns the prefabs of all pieces that need one of their own: one for each kind and level. */
export function allPiecePrefabs(): Prefab[] {
    const kinds = new Map<string, Piece>();
    for (const piece of roomPlans.flatMap(({ pieces }) => pieces)) {
        const isOwn = piece.model && piece.comes !== 'staff' && needsPrefab(piece);
        if (isOwn && !kinds.has(pidOf(piece))) kinds.set(pidOf(piece), piece);
    }
    return [...kinds.values()].flatMap(piecePrefabs);
}
