import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { save_con } from 'app_a/cmd/data_con';
import { SchoolScene } from 'app_b/constant/scene_data';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getAllRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { byNamegetRealPre, findPreNodeEffectNode } from 'app_b/utils/school_scene_tool';
import type { MixComponent } from 'zu_common/mix_render/component';
import { MixGUIBabylon } from 'zu_common/mix_render/mix_gui_babylon';

/** A position in the school, or a node and the name of the character it belongs to. */
export type Anchor = ArrayLike<number> | { eid?: string; node: object };

export interface LabelProps {
    width: number;
    height: number;
    text?: string;
    color?: string;
    image?: string;
}

interface Shown {
    label: MixComponent;
    type: string;
    key?: string | number;
    /** Name of the character above which the label hangs. */
    owner?: string;
}

const MAX_LABELS = 100;
const ABOVE_HEADS = 3;

/** Key by which labels are found again, and their height above a node, by type. */
const KINDS: Record<string, { key(anchor: Anchor, text: string | undefined, idx: number): Shown['key']; y: number }> = {
    dynamicText: { key: (_anchor, _text, idx) => idx, y: ABOVE_HEADS },
    staticText: { key: (anchor) => ('node' in anchor ? anchor.eid : undefined), y: ABOVE_HEADS },
    building_name: { key: (_anchor, text) => text, y: 0 },
    stop_class: { key: (_anchor, text) => text, y: 0 },
};

/** Rotation and offset of a room's name, which lies on the ground near the room's sign. */
const FRONT_SOUTH = { turn: [0.780162, 0, 5.323254], beside: [0, 2] };
const FRONT_EAST = { turn: [0.780162, 0, 0.605629], beside: [-2, 0] };
const EASTERN = new Set(['cla04', 'cla05', 'cla06', 'sho01'].map((room) => `school01$${room}lock`));

let layer: MixGUIBabylon | undefined;
/** Pool that creates the labels. */
let pool: RecyclePool | undefined;
let nextIdx = 0;
const shown = new Map<number, Shown>();
/** Index of the newest label by type and key. */
const newest = new Map<string, Map<Shown['key'], number>>();
const planTexts = new Map<string, string>();

const keysOf = (type: string) => {
    let keys = newest.get(type);
    if (!keys) {
        keys = new Map();
        newest.set(type, keys);
    }
    return keys;
};

function place(label: MixComponent, anchor: Anchor, y: number) {
    if ('node' in anchor) label.updateMesh({ parent: anchor.node as TransformNode, position: [0, y, 0] });
    else label.updateMesh({ position: Array.from(anchor) });
}

function removeLabel(idx: number) {
    const { label, type, key } = shown.get(idx)!;
    // Another label may have the same key by now.
    if (keysOf(type).get(key) === idx) keysOf(type).delete(key);
    shown.delete(idx);
    pool?.cancelUseMixgui(label);
    layer?.remove(label);
}

/** The labels in the school: over people, over places, and on the ground. */
export const MixGuiManage = {
    creatPool(recyclePool: RecyclePool) {
        pool = recyclePool;
    },

    /** Called when the school is visible. Shows the names of the rooms that can be built. */
    init() {
        if (layer) return;
        layer = new MixGUIBabylon(SchoolScene.sceneStruct!);
        for (const { deleteUname, txt } of getAllRoomPlanCfg().values()) if (txt) planTexts.set(deleteUname, txt);
        MixGuiManage.loadRoomPlanText();
    },

    /** Shows a label, unless there are `MAX_LABELS` already: each one costs time to draw. */
    createMixGui(
        type: string,
        anchor: Anchor,
        props: LabelProps,
        name: string,
        scale = 1,
        rotation?: readonly number[] | null,
        distance = 0,
    ): void {
        const idx = nextIdx++;
        if (!layer || !pool || shown.size >= MAX_LABELS) return;
        const label = pool.creatMixgui(layer, name, distance, type, Object.assign(props, { idx }));
        if (!label.meshObj) {
            layer.remove(label);
            return;
        }
        const { key, y } = KINDS[type] ?? { key: () => undefined, y: 0 };
        label.updateMesh({ scaling: [scale, scale, 1], rotation: rotation ?? undefined });
        place(label, anchor, y);
        const owner = 'node' in anchor ? anchor.eid : undefined;
        const own: Shown = { label, type, key: key(anchor, props.text, idx), owner };
        shown.set(idx, own);
        if (own.key !== undefined) keysOf(type).set(own.key, idx);
    },

    /** Removes a label. For the name of a room that can be built, the key is the name of its lock. */
    recycleMixGui(key: string | number | undefined, type: string): void {
        const own = type === 'building_name' ? planTexts.get(key as string) : key;
        const idx = keysOf(type).get(own);
        if (idx !== undefined) removeLabel(idx);
    },

    /** Removes all labels of a character that leaves the school. */
    recycleAllOf(owner: string): void {
        for (const [idx, entry] of shown) if (entry.owner === owner) removeLabel(idx);
    },

    loadRoomPlanText(): void {
        const tips = save_con.world?.single(DecorationStoreC).info.tipsList ?? [];
        for (const uname of tips) MixGuiManage.showRoomPlanText(uname);
    },

    /** Writes the name of a locked room on the ground. `uname` is the name of its lock. */
    showRoomPlanText(uname: string): void {
        const text = planTexts.get(uname);
        const spot = findPreNodeEffectNode(byNamegetRealPre(uname))?.pos;
        const at = pool?.findTransformNode(uname);
        if (!text || !spot || !at) return;
        const { turn, beside } = EASTERN.has(uname) ? FRONT_EAST : FRONT_SOUTH;
        const { x, y, z } = at.position;
        const position = [x + spot[0] + beside[0], y + 0.1, z + spot[2] + beside[1]];
        const props = { width: 100, height: 100, text, color: '#fff' };
        MixGuiManage.createMixGui('building_name', position, props, 'building_name', 3, turn);
    },
};
