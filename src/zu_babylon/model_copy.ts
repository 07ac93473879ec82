/*
 * Duplicates loaded node trees by walking the children recursively: instanced meshes become new
 * instances of the same source, other transform nodes are cloned. For a whole model, the walk also
 * records which copy belongs to which original. The animation groups are cloned last, because they
 * look up their targets in that record to move the copy instead of the source.
 */
import type { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';
import { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Node } from '@babylonjs/core/node';
import { BoneNode, PersonRig } from 'engine/crowd/person_rig';
import { ownMoments } from './animation_event';
import { createParticles } from './look/particles';
import { createInstanceOf } from './render3d/instance_sources';
import type { Imported } from './render3d/loader';

export interface Copied {
    name: string;
    rootImpl?: TransformNode;
    animationMap: Map<string, AnimationGroup>;
}

const copyPlace = (from: TransformNode, to: TransformNode): void => {
    to.position.copyFrom(from.position);
    to.rotation.copyFrom(from.rotation);
    to.scaling.copyFrom(from.scaling);
    to.rotationQuaternion = from.rotationQuaternion?.clone() ?? null;
};

const copyNode = (node: TransformNode, parent: TransformNode): TransformNode => {
    // The clone leaves out the children, since `copyChildren` visits them itself and must register
    // each one.
    if (!(node instanceof InstancedMesh)) return node.clone(`${node.name}-clone`, parent, true)!;
    const instance = createInstanceOf(node.sourceMesh);
    copyPlace(node, instance);
    instance.isPickable = node.isPickable;
    instance.parent = parent;
    if (parent instanceof PersonRig) parent.bindMesh(instance);
    return instance;
};

type Copies = Map<unknown, TransformNode>;

const copyChildren = (from: Node, to: TransformNode, copies: Copies): void => {
    for (const child of from.getChildren()) {
        // Skipping a bone node also skips everything below it, so objects attached to a bone are
        // not copied.
        if (!(child instanceof TransformNode) || child instanceof BoneNode) continue;
        const copy = copyNode(child, to);
        copy.metadata = child.metadata;
        // `isEnabled(false)` reads the node's own flag without its ancestors; otherwise the
        // children of a hidden model would be copied as disabled.
        copy.setEnabled(child.isEnabled(false));
        copies.set(child, copy);
        copyChildren(child, copy, copies);
    }
};

/** Returns an enabled copy of a node with its descendants. */
export const copyPiece = (node: TransformNode, parent: TransformNode): TransformNode => {
    const copy = copyNode(node, parent);
    copy.setEnabled(true);
    copyChildren(node, copy, new Map());
    return copy;
};

/**
 * Copies a model without loading files. The copy shares mesh sources and materials, but has its own transforms,
 * particle systems and animation groups.
 */
export const copyModel = ({ name, rootImpl, animationMap }: Copied): Imported => {
    const source = rootImpl!;
    const root = new TransformNode(`${name}_clone`, source.getScene());
    copyPlace(source, root);
    // The copy starts at the origin, but keeps the source's rotation and scaling.
    root.position.set(0, 0, 0);
    root.metadata = source.metadata;
    // The root is entered by hand, so that animations of the root itself also find their copy.
    const copies: Copies = new Map([[source, root]]);
    copyChildren(source, root, copies);
    return {
        nodes: [root, ...[...copies.values()].filter((copy) => 'geometry' in copy)],
        skeletons: [],
        particleSystems: createParticles(root),
        // Targets without a copy, such as materials, are shared.
        animationGroups: [...animationMap].map(([groupName, group]) =>
            ownMoments(group.clone(groupName, (target) => copies.get(target) ?? target)),
        ),
    };
};
