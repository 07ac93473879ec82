import {
    type LocalTransform,
    type NodeLib,
    PNode,
    PnodeInstance,
    type PreferbRule,
    type SceneNodeTree,
    TransformInfo,
} from 'zu_common/scene/component/scene_c';

/** Creates the prefabs from the rows of the library's table. */
export function buildPrefabs(lib: NodeLib) {
    for (const rows of lib.arr.flat()) {
        const nodes = rows.map((row) => new PNode(row));
        const roots = nodes.filter((node) => node.isPrefabRoot);
        for (const root of roots) lib.setPreferbPnodeCfgByPid(root.pid, root);
        const last = roots.at(-1);
        if (last) lib.initPreTree(last, nodes);
    }
}

/** Adds a prefab or a model to the scene, with all nodes below it except those that `rule` excludes. */
export function createPreferb(
    pid: string,
    lib: NodeLib,
    tree: SceneNodeTree,
    parent: PnodeInstance | undefined,
    nodeName: string,
    rule: PreferbRule,
    transform?: LocalTransform,
): PnodeInstance {
    const instance = new PnodeInstance(new TransformInfo(nodeName, transform));
    const uname = parent ? `${parent.uname}$${nodeName}` : nodeName;
    instance.uname = uname;
    instance.node = lib.getPreferbPnodeCfgByPid(pid);
    if (!instance.node) instance.pid = pid;
    if (!parent) tree.root = instance;
    instance.setAllParent(parent);
    tree.addPreferobj(instance);
    expand(instance, lib, tree, rule);
    if (!uname.includes('_mod_')) tree.created.use = instance;
    if (instance.node?.attrs.size) tree.created.pre = instance;
    return instance;
}

function expand(instance: PnodeInstance, lib: NodeLib, tree: SceneNodeTree, rule: PreferbRule) {
    for (const child of instance.node?.childrenNode ?? []) {
        if (child.pid === '') {
            const group = new PnodeInstance(new TransformInfo(child.nodeName, child));
            group.node = child;
            group.setAllParent(instance);
            expand(group, lib, tree, rule);
        } else if (rule.canCreatePreferb(child.attrs)) {
            createPreferb(child.pid, lib, tree, instance, child.nodeName, rule, child);
        }
    }
}
