import type { Check } from './school';

const people = /^p_mod_/;

/** Checks that no prefab contains itself, and that no piece is named like a character or a night light. */
export const namesKeepTheirMeaning: Check = function* (school) {
    for (const pid of new Set(school.recursivePrefabs))
        yield `Prefab "${pid}" contains itself; give the prefab and its model different names`;
    for (const { uname, pid, isModel } of school.nodes.values()) {
        if (!isModel) continue;
        if (/mod|npc/.test(uname))
            yield `${uname}: "mod" and "npc" in a name mark objects that move; this piece would never be drawn as a still one`;
        if (/light/.test(uname) && !/^m_light0[1-7]$/.test(pid)) {
            yield `${uname}: "light" in a name marks a night light; this model could never be removed`;
        }
    }
};

export const prefabsAreWellFormed: Check = function* ({ sources }) {
    const seen = new Set<string>();
    for (const prefab of sources.prefabs) {
        const [root, ...rows] = prefab;
        const id = root![2];
        if (seen.has(id)) yield `Prefab "${id}": there are two prefabs with this id; the first would be lost`;
        seen.add(id);
        const names = rows.map((row) => row[3]);
        for (const name of new Set(names)) {
            if (names.filter((other) => other === name).length > 1)
                yield `Prefab "${id}": two nodes are called "${name}"`;
        }
        for (const row of rows) {
            const [x, , z] = row[5];
            // The game finds the grid point of a piece that isn't built yet only if both have the same position.
            if (row[9].includes('isDecoration') && (x % 0.5 || z % 0.5)) {
                yield `Prefab "${id}", node "${row[3]}": [${x}, ${z}] must be a multiple of 0.5, or the game doesn't find the place`;
            }
        }
        if (people.test(id) && rows.some((row) => row[9].length))
            yield `Prefab "${id}": nodes of characters can't have attributes`;
    }
};
