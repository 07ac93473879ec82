import { save_con } from 'app_a/cmd/data_con';
import { floatOperation } from 'app_a/util/tool';
import { SPACE_INFO } from 'app_b/constant/decoration_con';
import type { NpcInteractC } from 'app_b/ecs/component/npc_fun_c';
import type { NpcData } from 'app_b/ecs/component/npc_store_c';
import { BehaviorUseTime, type SceneDataUpdateLoadCmdC } from 'app_b/ecs/component/school_fun_c';
import type { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import type { EconomyC } from 'app_b/scene/component/school_c';
import { mutualConversion } from 'app_b/utils/path_tool';
import { unlockAreaRoom } from 'app_b/utils/school_decoration_tool';
import { addIcome } from 'app_b/widget/economy/economy_tool';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import {
    type NodeLib,
    PNode,
    type PnodeInstance,
    PreferbEntytyIndex,
    SceneNodeTree,
} from 'zu_common/scene/component/scene_c';
import { PreferbEntytyDestroyCmdC, SpriteCmd, type SpriteInfo } from 'zu_common/scene/component/scene_cmd_c';
import { SceneUtil } from 'zu_common/scene/scene_util';
import type { EntityRecord } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { Entity, type Multi, type World } from 'zu_utils/util/ecs';

const MODULE = 'app_b/utils/school_scene_tool';

const fetch = <T extends object>(single: new () => T): T | undefined => save_con.world?.fetchSingle(single)?.data;

// ---- look-ups between names, instances, entities and prefab rows

export const byNamegetRealPre = (uname: string) => fetch(SceneNodeTree)?.getPreferObjByName(uname);
export const byNamegetRealEid = (uname: string) => fetch(PreferbEntytyIndex)?.getEntryByUname(uname) ?? null;
export const byEidgetRealUname = (eid: number) => fetch(PreferbEntytyIndex)?.getUnameByEntry(eid) ?? null;

export function byEidgetRealPre(eid: number) {
    const uname = byEidgetRealUname(eid);
    return uname === null ? undefined : byNamegetRealPre(uname);
}

/** Returns the child rows that have an attribute. With `value`, only those whose attribute has this value. */
export function getSpecifiedList(parent: PnodeInstance | PNode | undefined, attribute: string, value?: string | null) {
    const row = parent instanceof PNode ? parent : parent?.node;
    return row?.getSubNodesByAttr(attribute, value) ?? [];
}

export const getAssignNameList = (instance: PnodeInstance | undefined, nodeName: string) =>
    instance?.node?.getSubNodeByNodeName(nodeName);

/** Sorts rows in place by a numeric attribute. */
export function comparePreAttr(rows: PNode[], attribute: string, descending = false): PNode[] {
    const order = ({ attrs }: PNode) => Number.parseInt(attrs.get(attribute) ?? '', 10);
    return rows.sort((a, b) => (descending ? order(b) - order(a) : order(a) - order(b)));
}

export const findPreNodeEffectNode = (instance: PnodeInstance | undefined): PNode | undefined =>
    getSpecifiedList(instance, 'effects', '1')[0];

export const findNpcPreNodeEffectNode = getAssignNameList;

/** Returns the number in a classroom's name, such as "03". */
export const getClassRoomIdx = (uname: string) => uname.slice(uname.lastIndexOf('$') + 1).replace(/\D/g, '');

// ---- positions, also of what isn't built yet

interface Place {
    x: number;
    y: number;
    z: number;
}

const SPACES = {
    [SPACE_INFO.p]: ['position', 'pos'],
    [SPACE_INFO.r]: ['rotation', 'rot'],
    [SPACE_INFO.s]: ['scaling', 'scl'],
} as const;
type Space = keyof typeof SPACES;

const besideDesk = { [SPACE_INFO.p]: ({ x, y, z }: Place) => ({ x: x - 2.5, y, z: z - 8.5 }) };

/** Corrections of positions and rotations, by node name. */
const BESIDE: Record<string, Partial<Record<Space, (place: Place) => Place>>> = {
    cou01_goal: {
        [SPACE_INFO.p]: ({ x, y, z }) => ({ x: x - 3, y, z: z - 12.5 }),
        [SPACE_INFO.r]: ({ x, z }) => ({ x, y: 4.7124, z }),
    },
    cla01_desk: besideDesk,
    cla04_desk: besideDesk,
};

function addUp(room: ArrayLike<number> | undefined, piece: ArrayLike<number>): Place {
    const [x, y, z] = [0, 1, 2].map((axis) => floatOperation(room?.[axis] ?? 0, piece[axis], 'add'));
    return { x, y, z };
}

/** Returns the position, rotation or scaling of a room plus that of one of its pieces, which needn't be built. */
export function getRealSecondPrePRS(room: PnodeInstance, piece: PNode, space: Space = SPACE_INFO.p): Place {
    const [ofRoom, ofPiece] = SPACES[space];
    const place = addUp(room.transformInfo[ofRoom], piece[ofPiece]);
    return BESIDE[piece.nodeName]?.[space]?.(place) ?? place;
}

/** Returns the terrain id at the position of a node. A room's pieces have one even before they are built. */
export function findPlaceOf(uname: string, lib: NodeLib, tree: SceneNodeTree): number | null {
    const built = tree.getPreferObjByName(uname);
    if (built) return SceneUtil.getGrideLocIndexByPre(built) ?? null;
    const [school, roomName, nodeName, ...deeper] = uname.split('$');
    if (!nodeName || deeper.length > 0) return null;
    const room = lib.getPreferbPnodeCfgByPid(school)?.getSubNodeByNodeName(roomName);
    const piece = room && lib.getPreferbPnodeCfgByPid(room.pid)?.getSubNodeByNodeName(nodeName);
    if (!piece) return null;
    const { x, y, z } = addUp(room.pos, piece.pos);
    return mutualConversion([x, y, z], true);
}

// ---- commands to the scene

export function loadPreCmd(command: SpriteCmd, pid: string, uname: string, loc?: SpriteInfo['loc']) {
    command.value = { pid, uname, loc };
}

export function destroyPreCmd(command: PreferbEntytyDestroyCmdC, uname: string) {
    command.uname = uname;
}

export function destroyEntity(world: World | undefined, eid: number | undefined) {
    if (world && eid) world.destroyEntity(Entity, eid);
    else if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('参数错误');
}

/** Creates the place where students are served by a chef or clerk, or removes it when this employee leaves. */
export function npcRelationPre(freeData: NpcData, load = true) {
    const uname = freeData.get('byusedRelation') as string | undefined;
    const world = save_con.world;
    if (!uname || !world) return;
    if (load) loadPreCmd(world.single(SpriteCmd), 'lineup_byused', uname);
    else destroyPreCmd(world.single(PreferbEntytyDestroyCmdC), uname);
}

// ---- entities

export interface SchoolEntityRecord extends EntityRecord {
    uname: string;
    /** Terrain id of the place below the instance. */
    locIndex: number | undefined;
    att: Map<string, string>;
    grid: string;
    pre: PnodeInstance;
}

/** Returns the data from which the entity of an instance is created. */
export function createShcoolEntityAttr(pre: PnodeInstance): SchoolEntityRecord {
    const { x, y, z } = SceneUtil.getRealPositionByPre(pre);
    const att = pre.node?.attrs ?? new Map();
    return {
        uname: pre.uname ?? '',
        locIndex: SceneUtil.getGrideLocIndexByPre(pre),
        direction: [0, 0, 0],
        behavior: att.get('bt'),
        att,
        position: [x, y, z],
        speed: 1,
        grid: HexUtil.DEFAULT_GRID_NAME,
        pre,
    };
}

/** Triggers the interaction that a character waits for, or with `reset` cancels it without notifying listeners. */
export function eventInteract(eid: number, [interactions]: [Multi<NpcInteractC>], reset = false) {
    if (!eid && !interactions) {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('eventInteract 处理失败');
        return;
    }
    const interaction = interactions?.get(eid);
    if (reset) interaction?.reset();
    else interaction?.active(interaction.getWait() as string);
}

// ---- rooms

type RoomStores = [DecorationStoreC, PreferbEntytyDestroyCmdC, SceneDataUpdateLoadCmdC, EconomyC];

/** Completes the purchase of a room: unlocks it with its pieces, adds its income, and loads it into the scene. */
export function areaLockSuccess(uname: string, stores: RoomStores, [lib]: [NodeLib]) {
    const [decoration, destroyCommand, loadCommand, economy] = stores;
    const plan = getRoomPlanCfg(uname, true);
    if (!plan) {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('区域信息解析错误');
        return;
    }
    const { profit, next, rows, tips } = unlockAreaRoom(uname, plan, lib);
    if (profit.size > 0) addIcome(profit, economy);
    for (const row of rows) fetch(BehaviorUseTime)?.addFacility(row);
    loadCommand.updataPre(uname, plan.pid);
    if (plan.deleteUname) destroyPreCmd(destroyCommand, plan.deleteUname);
    if (next.size > 0) loadCommand.updataList(next);
    decoration.areaRoomLockSuccess(uname, plan.pid, next, tips, plan.deleteUname || null);
}
