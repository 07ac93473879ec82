import { levelsOf, looks } from 'content/prefabs/pieces';
import { roomPlans } from 'content/rooms/all';
import { allowed } from '../widgets/words';

/** Returns a message for each missing model of each piece in the rooms. */
export const missingModels = (models: Set<string>, plans = roomPlans) =>
    plans.flatMap(({ id: room, pieces }) =>
        pieces
            // Pieces of staff show no model: they only mark where people stand at a counter.
            .filter(({ model, comes }) => model && comes !== 'staff')
            .flatMap((piece) => looks(piece.model, levelsOf(piece)).map((id) => ({ id, name: piece.name })))
            .filter(({ id }) => !models.has(id))
            .map(({ id, name }) => `${room} places "${name}", and there is no model ${id}; ${allowed(id, models)}`),
    );
