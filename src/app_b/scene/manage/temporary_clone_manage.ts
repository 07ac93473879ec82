import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { save_con } from 'app_a/cmd/data_con';
import { SPACE_INFO } from 'app_b/constant/decoration_con';
import { endInstanceMaskColor, initInstanceMaskColor } from 'app_b/utils/scene_tool';
import { byNamegetRealPre, getRealSecondPrePRS } from 'app_b/utils/school_scene_tool';
import type { ModelObj } from 'zu_babylon/model_obj';
import { NodeLib, type PNode, type PnodeInstance } from 'zu_common/scene/component/scene_c';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { now } from 'zu_utils/lang/time';
import { getGlobal } from 'zu_utils/util/frame_mgr';

interface Entry {
    model?: ModelObj;
    /** Whether the piece is built. If not, the model is a preview. */
    isReal: boolean;
}

const rooms = new Map<string, Map<string, Entry>>();

const models = () => save_con.world.single(PreferbModelLibs);
const prefabOf = (pid: string) => {
    const prefab = save_con.world.single(NodeLib).getPreferbPnodeCfgByPid(pid);
    return prefab?.childrenNode.length ? prefab : undefined;
};

/** Returns the node of the piece's model, which may be inside a prefab. */
const modelNodeOf = (piece: PNode) =>
    prefabOf(piece.pid)?.childrenNode.find(({ pid, attrs }) => pid && !prefabOf(pid) && attrs.size === 0) ?? piece;

function copyOf(piece: PNode, room: PnodeInstance): Entry {
    const { pid, nodeName } = modelNodeOf(piece);
    const model = models().creatModelTemp<ModelObj>(pid, `${nodeName}_clone`);
    const entry = { model, isReal: false };
    const { x, y, z } = getRealSecondPrePRS(room, piece);
    const turn = getRealSecondPrePRS(room, piece, SPACE_INFO.r);
    // If the piece has been chosen while its model was loading, shows the model immediately.
    model?.whenLoaded((copy) => {
        copy.setPosition([x, y, z]);
        copy.setRotate([turn.x, turn.y, turn.z]);
        copy.setEnabled(shining?.entry === entry);
    });
    return entry;
}

/** Returns the model of a built piece. It has the name of the piece, or of its first part. */
function builtOf({ uname, children }: PnodeInstance): Entry {
    const find = (name?: string) => (name ? models().getModelInstanceByUname<ModelObj>(name) : undefined);
    return { model: find(uname) ?? find(children.find(({ pid }) => pid)?.uname), isReal: true };
}

// ---- highlight of the chosen piece, pulsing once a second

const SECOND = 1000;

interface Shining {
    entry: Entry;
    start: number;
    meshes: AbstractMesh[];
}
let shining: Shining | undefined;

function shine() {
    if (!shining) return;
    const share = ((now() - shining.start) % SECOND) / SECOND;
    const light = 1 - Math.abs(2 * share - 1);
    for (const mesh of shining.meshes) mesh.instancedBuffers?.mmcolor?.set(light, light, light);
}

function startShining(own: Shining, model: ModelObj) {
    // Another piece may have been chosen by now, or the room left.
    if (shining !== own) return;
    if (!own.entry.isReal) model.setEnabled(true);
    own.meshes = model.rootImpl?.getChildMeshes() ?? [];
    for (const mesh of own.meshes) initInstanceMaskColor(mesh);
    getGlobal().setPermanent(shine);
}

/** Previews of everything that can be built in a room, and the highlight of the piece that the player has chosen. */
export const TemporaryModelManage = {
    initAreaRoomModelList(unbuilt: PNode[], built: PnodeInstance[], room: PnodeInstance): void {
        const name = room.uname as string;
        const entries = rooms.get(name) ?? new Map<string, Entry>();
        rooms.set(name, entries);
        for (const piece of unbuilt) {
            const uname = `${name}$${piece.nodeName}`;
            if (!entries.has(uname)) entries.set(uname, copyOf(piece, room));
        }
        for (const piece of built) entries.set(piece.uname as string, builtOf(piece));
    },

    switchTemporaryModel(room: string, piece: string): void {
        TemporaryModelManage.stopTwinkle();
        const entry = rooms.get(room)?.get(piece);
        if (!entry?.model) return;
        const own: Shining = { entry, start: now(), meshes: [] };
        shining = own;
        entry.model.whenLoaded((model) => startShining(own, model));
    },

    stopTwinkle(): void {
        if (!shining) return;
        for (const mesh of shining.meshes) endInstanceMaskColor(mesh);
        if (!shining.entry.isReal) shining.entry.model?.setEnabled(false);
        getGlobal().clearPermanent(shine);
        shining = undefined;
    },

    /** Replaces the model of a piece that has been built or upgraded, and highlights the new one. */
    destroyTemporaryModel(room: string, piece: string): void {
        TemporaryModelManage.stopTwinkle();
        const entries = rooms.get(room);
        const instance = byNamegetRealPre(piece);
        if (!entries || !instance) return;
        const old = entries.get(piece);
        if (old?.model && !old.isReal) models().recycleModelTemp(old.model);
        entries.set(piece, builtOf(instance));
        if (old) TemporaryModelManage.switchTemporaryModel(room, piece);
    },

    /** Removes all previews when the room is closed. */
    recycleModel(): void {
        for (const entries of rooms.values()) {
            for (const [uname, { model, isReal }] of entries) {
                if (isReal) continue;
                if (model) models().recycleModelTemp(model);
                entries.delete(uname);
            }
        }
    },
};
