import { persistedStores } from 'app_b/ecs/component/persisted';
import type { Store } from 'app_b/ecs/component/saved';
import { audit } from 'content/school/audit';
import { beginUnguided } from 'content/school/fresh';
import { moveNames, play } from 'content/school/moves';
import { openSchool } from 'content/school/open';
import { prepareSchool } from 'content/school/prepared';
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { BonBuffer } from 'zu_utils/serialization/bon';
import type { Single, World } from 'zu_utils/util/ecs';

const savedKeys = [...Object.keys(persistedStores), 'cardInfoSingle', 'specialNpcC'];

/** Everything that a save holds. */
function look(world: World): string[] {
    return savedKeys.map((key) => {
        const writer = new BonBuffer();
        (world.fetchByKey(key) as Single<Store>).data.bonEncode(writer);
        return Buffer.from(writer.getBuffer()).toString('base64');
    });
}

test('every command is done with all that follows, or refused and nothing changes; all sums add up', async () => {
    const step = fc.tuple(fc.constantFrom('wait', ...moveNames), fc.nat(100_000), fc.nat(100_000));
    const script = fc.array(step, { minLength: 40, maxLength: 150, size: 'max' });
    const begin = fc.constantFrom(prepareSchool, beginUnguided);
    await fc.assert(
        fc.asyncProperty(script, fc.nat(1000), begin, async (steps, seed, begin) => {
            const { world, run } = await openSchool({ seed, begin });
            for (const [name, a, b] of steps) {
                if (name === 'wait') {
                    run(a % 5000);
                    continue;
                }
                const before = look(world);
                const { code, isDone, isPaid } = play(world, name, a, b);
                const after = look(world);
                const changed = isDone ? [] : savedKeys.filter((_key, i) => before[i] !== after[i]);
                expect({ name, code, isPaid, changed, faults: audit(world) }).toEqual({
                    name,
                    code,
                    isPaid: true,
                    changed: [],
                    faults: [],
                });
            }
        }),
        { numRuns: 12 },
    );
}, 120_000);
