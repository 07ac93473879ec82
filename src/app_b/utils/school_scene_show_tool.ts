import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { save_con } from 'app_a/cmd/data_con';
import { popNew } from 'app_a/util/open';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import type { NpcData } from 'app_b/ecs/component/npc_store_c';
import { CameraFollowTargetCmdC } from 'app_b/ecs/component/scene_fun_c';
import { getGuideUnlockBehaviorCfg, getRestUnlockCfg } from 'app_b/ecs/utils/cfg_tool';
import { ClassRoomPriorityListC, comfortOf } from 'app_b/scene/component/guide_unlock_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { type Anchor, MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { ParticleModelManage, type TakenEffect } from 'app_b/scene/manage/particle_model_manage';
import { findOnScreen } from 'app_b/utils/scene_tool';
import { decomposeUname } from 'app_b/utils/school_decoration_tool';
import {
    byEidgetRealUname,
    byNamegetRealPre,
    getAssignNameList,
    getRealSecondPrePRS,
} from 'app_b/utils/school_scene_tool';
import type { ModelObj } from 'zu_babylon/model_obj';
import type { PnodeInstance } from 'zu_common/scene/component/scene_c';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { ZUSYS } from 'zu_sys/index';

const MODULE = 'app_b/utils/school_scene_show_tool';

export const TIPSTYLE = { NPC_MODEL: 1, UPDATE: 2 } as const;
/** What a waiting student wants to be built: the student's own desk, a room, or a piece for the classroom. */
export const GuideUnlockKind = { FACILITIES: 1, ARCHITECTURE: 2, COMMON: 3 } as const;

const models = () => save_con.world?.fetchSingle(PreferbModelLibs)?.data;

// ---- nodes and models of the scene

export const byNamegetTransform = (uname: string) => models()?.getTransformNodeByUname<TransformNode>(uname);

const childNames = ({ node, uname }: PnodeInstance, isShadow: boolean) =>
    (node?.childrenNode ?? [])
        .filter(({ nodeName }) => nodeName.includes('shadow') === isShadow)
        .map(({ nodeName }) => `${uname}$${nodeName}`);

/** Returns the ground position of a node. */
export function getRealPrePos(uname: string): { x: number; z: number } | undefined {
    const at = byNamegetTransform(uname)?.position;
    return at && { x: at.x, z: at.z };
}

/** Returns the last model among the children of an instance, without shadows. */
export function findPreRealModel(instance: PnodeInstance, libs: PreferbModelLibs): ModelObj | null {
    if (!instance.node?.attrs.size) return null;
    for (const name of childNames(instance, false).reverse()) {
        const model = libs.getModelInstanceByUname<ModelObj>(name);
        if (model) return model;
    }
    return null;
}

export function npcShadowModle(instance: PnodeInstance, libs: PreferbModelLibs): ModelObj | undefined {
    const [name] = childNames(instance, true);
    return name ? libs.getNpcShadowInstanceByUname<ModelObj>(name) : undefined;
}

// ---- systems that update the open screens

export const getUiManageSys = () => save_con.world?.fetchSys('schoolUISys');
export const getRollSys = () => save_con.world?.fetchSys('schoolRollingSys');

// ---- camera

interface Beside {
    x?: number;
    z: number;
}

/** Offsets from a node to the position that the camera shows near the centre of the view. */
const VIEW: Record<string, Beside> = {
    school01$cla01: { z: -10 },
    school01$lib01: { z: -10 },
    school01$lib01lock: { z: -10 },
    school01$can01lock: { x: -6, z: -15 },
    school01$eventPoint$find03: { x: 6, z: 0 },
};
/** Offsets from a node to its marker. */
const MARK: Record<string, Beside> = {
    school01$lib01lock: { x: -10, z: -6 },
    school01$can01lock: { x: -5.5, z: -13 },
    school01$can01: { x: -3, z: -24 },
    school01$eventPoint$find03: { z: 0 },
    school01$p_mod_student011: { x: 1, z: -14 },
    school01$p_mod_money1: { z: -13 },
};

/** Height of a character's bubble above the ground. */
const BUBBLE = 2.5;

const show = (x: number, z: number) => Interaction.cameraMoveToTarget({ x, z }, false);

export function moveToSecondPre(room = 'school01$can01', nodeName = 'can01_cookben'): void {
    const instance = byNamegetRealPre(room);
    const piece = getAssignNameList(instance, nodeName);
    if (!instance || !piece) return;
    const { x, z } = getRealSecondPrePRS(instance, piece);
    show(x + 10, z - (room === 'school01$off01' ? 10 : 5));
}

export function moveToSecondOrgPre(uname: string): void {
    const instance = byNamegetRealPre(uname);
    if (!instance) return;
    const { x, z } = SceneUtil.getRealPositionByPre(instance);
    const beside = VIEW[uname] ?? { z: -6 };
    show(x + (beside.x ?? 0), z + beside.z);
}

export function moveToNpcById(eid: number): void {
    const at = getRealPrePos(byEidgetRealUname(eid) ?? '');
    if (at) show(at.x, at.z);
}

/** Moves the camera until the character is in the centre of the view. */
export function lookAtCharacter(uname: string): void {
    const at = byNamegetTransform(uname)?.position;
    if (at) Interaction.cameraMoveToTarget(at, false, 0.5, undefined, false);
}

/** Returns where a character's bubble appears in the view, in percent from its right and lower edges. */
export function placeOnScreen(uname: string) {
    const at = byNamegetTransform(uname)?.position;
    return at && findOnScreen(at.add(new Vector3(0, BUBBLE, 0)));
}

/** Makes the camera follow a character. Without a target, the camera stops following. */
export function followTarget(target?: number | string | null): void {
    const follow = save_con.world?.fetchSingle(CameraFollowTargetCmdC)?.data;
    if (follow) follow.uanme = typeof target === 'number' ? byEidgetRealUname(target) : target;
}

// ---- the marker that shows the player a place

let marker: (TakenEffect & { room: string }) | undefined;

export function roomGuide(uname = 'school01$cla01'): void {
    const instance = byNamegetRealPre(uname);
    if (!instance) return;
    removeRoomGuide();
    const { x, y, z } = SceneUtil.getRealPositionByPre(instance);
    const beside = MARK[uname] ?? { x: -3, z: -6 };
    const place = [x + (beside.x ?? 0), y, z + beside.z];
    const effect = ParticleModelManage.recoveryPoolUsedModel(EFFECT_MODELNAME.eff_begin02, undefined, place);
    marker = effect && { ...effect, room: uname };
}

export const markedRoom = () => marker?.room;
export const isMarkerVisible = () => !!marker?.model.isThere;

export function removeRoomGuide(): void {
    if (marker) ParticleModelManage.recoveryPoolEndModel(marker.modelName, marker.recFlag);
    marker = undefined;
}

// ---- labels

export function createMixTip(
    type: string,
    anchor: Anchor,
    text: string,
    image?: string,
    scale = 1,
    color = '#00ff00',
): void {
    MixGuiManage.createMixGui(type, anchor, { width: 200, height: 200, text, color, image }, 'tips', scale);
}

/** Shows a label over a character's head, unless the character has no node in the scene. */
export function labelOver(eid: number, type: string, text: string, image?: string, scale?: number): void {
    const uname = byEidgetRealUname(eid);
    const node = uname && byNamegetTransform(uname);
    if (node) createMixTip(type, { eid: uname, node }, text, image, scale);
}

// ---- students who wait for something that isn't built

export interface GuideInfo {
    type: number;
    target: string;
    desc: string;
}

const oneOf = (texts: string[]) => texts[Math.floor(Math.random() * texts.length)] ?? '';
const wantedIn = (room: string) => save_con.world?.fetchSingle(ClassRoomPriorityListC)?.data.get(room)?.[0] ?? '';

export function judgeGuideType(freeData: NpcData, checked = freeData.get('checkBefore')): GuideInfo | undefined {
    const row = getGuideUnlockBehaviorCfg()?.get(checked as string);
    if (!row) return undefined;
    const { k: type, v: target } = row.style;
    const isOpen = type === GuideUnlockKind.COMMON && !target;
    const wanted = isOpen ? getRestUnlockCfg()?.get(wantedIn(freeData.get('classRoom') as string)) : undefined;
    return { type, target, desc: oneOf((wanted ?? row).desc) };
}

function showFacility(uname: string): void {
    const parts = decomposeUname(uname);
    if (!parts) {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('不是有效的建筑设施, error Funciton : decomposeUname');
        return;
    }
    Interaction.areaRoomHit(parts.parent, parts.nodeName, parts.uname);
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('获取数据解锁数据', parts);
}

const LEAD: Record<number, (target: string, freeData: NpcData) => void> = {
    [GuideUnlockKind.FACILITIES]: (target, freeData) => showFacility((freeData.get(target) as string) ?? ''),
    [GuideUnlockKind.ARCHITECTURE](target) {
        const uname = `school01$${target}`;
        roomGuide(uname);
        const at = getRealPrePos(uname);
        if (at) show(at.x, at.z - 8);
        popNew('app_c-decoration-client-unlock_areaRoom-unlock_areaRoom', { areaPrefix: target, taskTips: true });
    },
    [GuideUnlockKind.COMMON](target, freeData) {
        const room = (freeData.get('classRoom') as string) ?? '';
        showFacility(comfortOf(room, target || wantedIn(room)));
    },
};

/** Shows what the student lacks, then leads the player to where that can be built. */
export function showUnlockPage({ type, target, desc }: GuideInfo, freeData: NpcData, imgIndex: string): void {
    popNew('app_c-stage_reward-client-conversation-conversation', { desc, imgIndex }, () =>
        LEAD[type]?.(target, freeData),
    );
}
