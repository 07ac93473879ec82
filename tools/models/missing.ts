import { levelsOf, looks } from 'content/prefabs/pieces';
import { roomPlans } from 'content/rooms/all';
import { allowed } from '../widgets/words';

/** What rooms place and nobody has made: each would be a gap in the school. */
export const missingModels = (models: Set<string>, plans = roomPlans) =>
    plans.flatMap(({ id: room, pieces }) =>
        pieces
            // Who works there brings a line along, and nothing that is seen.
            .filter(({ model, comes }) => model && comes !== 'staff')
            .flatMap((piece) => looks(piece.model, levelsOf(piece)).map((id) => ({ id, name: piece.name })))
            .filter(({ id }) => !models.has(id))
            .map(({ id, name }) => `${room} places "${name}", and there is no model ${id}; ${allowed(id, models)}`),
    );
