/*
 * Checks which models `KnownModels` reports for changed files, and which changes of structure make
 * it demand a reload.
 */
import { expect, it } from 'vitest';
import { KnownModels } from './models';

const top = { name: 'top', mesh: 0 };

const open = () => {
    const files: Record<string, object> = {
        'v2/desk.gltf': { nodes: [top], buffers: [{ uri: 'desk.mesh.bin' }] },
        'mod/ann.gltf': { buffers: [{ uri: 'child.mesh.bin' }] },
        'mod/bob.gltf': { buffers: [{ uri: 'child.mesh.bin' }] },
        'v2/empty.gltf': { buffers: [{}] },
    };
    // Reads `files` at each call, so a test can replace an entry before the next update.
    const models = new KnownModels((path) => JSON.stringify(files[path]));
    // Records the first outlines, against which later ones are compared. The buffer without `uri`
    // must add no path.
    models.update(Object.keys(files));
    return { files, models };
};

it('finds all models that use a geometry file', () => {
    expect(open().models.update(['mod/child.mesh.bin'])).toEqual(['mod/ann.gltf', 'mod/bob.gltf']);
});

it.each([
    ['accepts a part that has moved', { nodes: [{ ...top, translation: [0, 1, 0] }] }, ['v2/desk.gltf']],
    ['requires a reload for a new part', { nodes: [top, { name: 'lamp' }] }, undefined],
    ['requires a reload for another material', { nodes: [top], materials: [{ name: 'GLOW' }] }, undefined],
])('%s', (_what, desk, renewed) => {
    // A translation isn't part of the outline, but another node or material is.
    const { files, models } = open();
    files['v2/desk.gltf'] = desk;
    expect(models.update(['v2/desk.gltf'])).toEqual(renewed);
});
