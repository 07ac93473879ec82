import { BezierCurveEase } from '@babylonjs/core/Animations/easing';
import type { Camera } from '@babylonjs/core/Cameras/camera';
import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { Plane } from '@babylonjs/core/Maths/math.plane';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { popNew } from 'app_a/util/open';
import { area_hit_cfg } from 'app_b/cfg/area_mesh_hit/area_mesh_hit.struct';
import { SchoolScene } from 'app_b/constant/scene_data';
import { EFFECT_MODELNAME } from 'app_b/constant/scene_data_con';
import { CAMERA_INIT, CAMERA_LIMIT, SCREEN_QUARTER_OFFSET } from 'app_b/constant/scene_data_show_con';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { guideNow, pieceAt } from 'app_b/utils/guide_tool';
import {
    cameraMoveAnimation,
    pnpoly,
    rayIntersectsPlane,
    type ScenePointer,
    type Spot,
    sceneCoordinateProjectionTransformation,
} from 'app_b/utils/scene_tool';
import { markedRoom } from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealPre, comparePreAttr, getRealSecondPrePRS, getSpecifiedList } from 'app_b/utils/school_scene_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { SceneManagerData } from 'zu_babylon/scene';
import type { Scene3DEventInfo } from 'zu_babylon/scene_struct';
import { CameraTool } from 'zu_babylon/scene_tool';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import { getRoot } from 'zu_gui/main';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { MeshPickManage } from './mesh_pick_manage';
import { ParticleModelManage } from './particle_model_manage';
import { TemporaryModelManage } from './temporary_clone_manage';

// ---- areas of the rooms, for taps

interface Area {
    xs: number[];
    zs: number[];
}

const areas = new Map<string, Area>();
const STAFF_AREAS = ['school01$fin01', 'school01$gua01', 'school01$off01', 'school01$can01'];
const WISHING_GARDEN = 'school01$par01';

// ---- zoom: the view's size in world units, from its centre to its top

const LARGEST = 21;
const SMALLEST = 9;
const USUAL = 13;

interface Zoom {
    from: number;
    to: number;
    start: number;
    duration: number;
}
let zoom: Zoom | undefined;
/** Size that is restored when the room is closed. */
let history: number = USUAL;

const camera = () => SchoolScene.camera as FreeCamera;
const sizeNow = () => (camera() as Camera).orthoTop ?? LARGEST;

function setSize(size: number) {
    const { width, height } = SceneManagerData.canvas;
    CameraTool.changeCameraOrth(camera(), size, width, height);
}

function zoomStep() {
    if (!zoom) return;
    const share = Math.min(1, (getGlobal().getTime() - zoom.start) / zoom.duration);
    setSize(zoom.from + (zoom.to - zoom.from) * share);
    if (share < 1) return;
    zoom = undefined;
    getGlobal().clearPermanent(zoomStep);
}

/** Duration of a zoom whose `factor` is 1. */
const ZOOM_MS = 1089;

function zoomTo(size: number, factor: number) {
    if (size > LARGEST || size < SMALLEST) return;
    if (!zoom) getGlobal().setPermanent(zoomStep);
    zoom = { from: sizeNow(), to: size, start: getGlobal().getTime(), duration: ZOOM_MS * factor };
}

/** Zooms by one step, for example of the mouse wheel. Ignores steps while the size is still changing. */
function zoomBy(change: number, factor: number) {
    if (!zoom) zoomTo(sizeNow() + change, factor);
}

// ---- drag and pinch

const ground = new Plane(0, 1, 0, 0);
let anchor: Spot | undefined;
let pinch: { distance: number; ids: number[] } = { distance: 0, ids: [] };
const PINCH_STEP = 5;

const groundAt = (x: number, y: number): Spot | undefined => rayIntersectsPlane('indexCamera', x, y, ground);

// ---- close view of a room

const NEAR = SMALLEST;
const TAP_PAUSE_MS = 500;
const TWINKLE_DELAY_MS = 100;
let isRoomOpen = false;
let isTapLocked = false;
let previousPosition = new Vector3(CAMERA_INIT.x, CAMERA_INIT.y, CAMERA_INIT.z);

const FINGER = 'app_c-newbie-client-guide-guide';
const guide = (): Partial<NewBieStepStorC> => save_con.world?.fetchSingle(NewBieStepStorC)?.data ?? {};
/** Whether a guide is running, during which the player can't drag the camera. */
const isGuided = () => {
    const record = save_con.world?.fetchSingle(NewBieStepStorC)?.data;
    return !!record && guideNow(record) !== undefined;
};

function mayOpen(uname: string): boolean {
    if (!isGuided()) return true;
    const { isNewbie, step = 0, cannotClickAreaRoom } = guide();
    return !!isNewbie && !cannotClickAreaRoom && pieceAt(step)?.room === uname;
}

const ease = new BezierCurveEase(0.01, 0.45, 0.37, 1);

/** Handles the player's input in the school: moves and zooms the camera, and finds what was tapped. */
export const Interaction = {
    init() {
        for (const { perUname, coordinate } of getMap(area_hit_cfg)?.values() ?? []) {
            areas.set(perUname, { xs: coordinate.map(({ x }) => x), zs: coordinate.map(({ z }) => z) });
        }
    },

    handleDown({ x, y }: ScenePointer): void {
        if (PageManage.judgeBlock()) return;
        anchor = isRoomOpen || isGuided() ? undefined : groundAt(x, y);
    },

    /** Moves the camera so that the pressed point stays under the finger, within the limits of the school. */
    handleMove({ x, y }: ScenePointer): void {
        const at = anchor && groundAt(x, y);
        if (!anchor || !at) return;
        const { position } = camera();
        const { minX, maxX, minZ, maxZ } = CAMERA_LIMIT;
        const [newX, newZ] = [position.x - (at.x - anchor.x), position.z - (at.z - anchor.z)];
        if (newX >= minX && newX <= maxX) position.x = newX;
        if (newZ >= minZ && newZ <= maxZ) position.z = newZ;
    },

    handleUp(): void {
        if (isRoomOpen) return;
        anchor = undefined;
        pinch.distance = 0;
    },

    multiPointer({ pointers }: Pick<GuiEvent, 'pointers'>): void {
        anchor = undefined;
        // The GUI adds one pointer to those of the fingers.
        if (zoom || isRoomOpen || PageManage.judgeBlock() || pointers.length > 3) return;
        const [p, q] = pointers;
        const isOther = (p.id === pinch.ids[0]) !== (q.id === pinch.ids[1]);
        if (isOther && pinch.ids.length) {
            pinch = { distance: 0, ids: [p.id, q.id] };
            return;
        }
        const ratio = getRoot()?.eventFormat?._vdocument?.pixelRatio ?? 1;
        const distance = Math.hypot(p.x - q.x, p.y - q.y) / ratio;
        const change = pinch.distance - distance;
        if (pinch.distance && Math.abs(change) > PINCH_STEP) zoomBy(Math.sign(change), 0.16);
        if (!pinch.distance || Math.abs(change) > PINCH_STEP) pinch = { distance, ids: [p.id, q.id] };
    },

    mouseWheel(event: { wheelDelta?: number; deltaY?: number }): void {
        const turn = event.wheelDelta ?? -(event.deltaY ?? 0);
        if (turn && !isRoomOpen && !PageManage.judgeBlock()) zoomBy(turn > 0 ? -2 : 2, 0.5);
    },

    /**
     * Handles a tap. If a guide is waiting for a tap, triggers the guide's target, otherwise the mesh that was hit. A
     * tap on the ground opens or closes a room.
     */
    handleClick({ rayInfo, e }: Scene3DEventInfo<{ event: ScenePointer }>): void {
        if (PageManage.judgeBlock()) return;
        const awaited = findScreen<{ awaited?: string }>(FINGER)?.awaited ?? (isGuided() ? markedRoom() : undefined);
        const { pickedMesh } = rayInfo;
        if (awaited) MeshPickManage.pickAwaited(awaited);
        else if (pickedMesh) MeshPickManage.matchingMesh(pickedMesh);
        else Interaction.senceHandleClick(groundAt(e.event.x, e.event.y));
    },

    /** Closes the open room. If none is open and `at` is given, opens the room at that point. */
    senceHandleClick(at?: Spot): void {
        if (at && isTapLocked) return;
        PageManage.closeBlock();
        isTapLocked = true;
        setTimeout(() => {
            isTapLocked = false;
        }, TAP_PAUSE_MS);
        if (isRoomOpen) {
            Interaction.leaveRoom();
            return;
        }
        if (!at) return;
        for (const [uname, { xs, zs }] of areas) {
            if (!pnpoly(xs.length, xs, zs, at.x, at.z)) continue;
            if (mayOpen(uname)) Interaction.areaRoomHit(uname);
            return;
        }
    },

    /** Zooms in on a room, opens its screen and highlights a facility. For the wishing garden, only opens a screen. */
    areaRoomHit(uname: string, nodeName?: string, screenNode = ''): void {
        const room = byNamegetRealPre(uname);
        if (!room) return;
        if (uname === WISHING_GARDEN) {
            popNew('app_c-luck_draw-client-luck_draw');
            return;
        }
        if (STAFF_AREAS.includes(uname)) ParticleModelManage.showTypeModel(EFFECT_MODELNAME.eff_tishi);
        const list = comparePreAttr(getSpecifiedList(room, 'isDecoration'), 'isDecoration');
        const chosen = list.find((piece) =>
            nodeName ? piece.nodeName === nodeName : piece.attrs.get('default') === '1',
        );
        const piece = chosen ?? list[0];
        if (!piece) return;

        const nameOf = (one: typeof piece) => `${uname}$${one.nodeName}`;
        const built = list.flatMap((one) => byNamegetRealPre(nameOf(one)) ?? []);
        const unbuilt = list.filter((one) => !byNamegetRealPre(nameOf(one)));
        TemporaryModelManage.initAreaRoomModelList(unbuilt, built, room);

        // If another room is already open, keeps the position and size that are restored in the end.
        Interaction.cameraMoveToTarget(getRealSecondPrePRS(room, piece), !isRoomOpen);
        if (!isRoomOpen) history = zoom?.to ?? sizeNow();
        isRoomOpen = true;
        zoomTo(NEAR, 0.5);
        popNew('app_c-decoration-client-unlock-unlock', {
            list,
            areaPrefix: uname,
            currentIdx: nodeName ? list.indexOf(piece) : 0,
            nodeName: screenNode,
        });
        setTimeout(() => {
            const { isNewbie, step = 0 } = guide();
            const guided = isNewbie ? pieceAt(step) : undefined;
            if (isRoomOpen) TemporaryModelManage.switchTemporaryModel(uname, guided?.uname ?? nameOf(piece));
        }, TWINKLE_DELAY_MS);
    },

    /** Closes the room and restores the camera. */
    leaveRoom(): void {
        if (!isRoomOpen) return;
        isRoomOpen = false;
        cameraMoveAnimation(camera(), previousPosition, 0.5, ease);
        zoomTo(history, 0.5);
        TemporaryModelManage.stopTwinkle();
        TemporaryModelManage.recycleModel();
        ParticleModelManage.showTypeModel(EFFECT_MODELNAME.eff_tishi, false);
    },

    cameraMoveToTarget(target: Spot, saveStart: boolean, seconds = 0.5, end?: () => void, quarterOffset = true): void {
        const { position } = camera();
        const middle = sceneCoordinateProjectionTransformation(null, null, true);
        const beside = quarterOffset ? SCREEN_QUARTER_OFFSET : { x: 0, z: 0 };
        if (saveStart) previousPosition = position.clone();
        const to = new Vector3(
            position.x - (middle.x + beside.x - target.x),
            position.y,
            position.z - (middle.z + beside.z - target.z),
        );
        cameraMoveAnimation(camera(), to, seconds, seconds === 0.5 ? ease : null, end);
    },

    appointCamerScaleInfo(size = USUAL, factor = 1): void {
        history = sizeNow();
        zoomTo(size, factor);
    },
};
