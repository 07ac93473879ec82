import { ClassStateC } from 'app_b/ecs/component/class_store_c';
import { StopClassShowCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import { MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { byNamegetTransform, createMixTip } from 'app_b/utils/school_scene_show_tool';
import { byEidgetRealUname } from 'app_b/utils/school_scene_tool';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type ModifyEvent, type World } from 'zu_utils/util/ecs';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/ecs/system/stopclass_show_sys': typeof import('app_c/ecs/system/stopclass_show_sys');
    }
}

const MODULE = 'app_c/ecs/system/stopclass_show_sys';
const ON_STRIKE = 'stop_class';

const turn = (...degrees: number[]) => degrees.map((degree) => (degree * Math.PI) / 180);
const FACING_SOUTH = { x: -3.5, z: -5.5, rotation: turn(44.5, 0, 305) };
const FACING_EAST = { x: -5.5, z: -3.5, rotation: turn(44.5, 0, 125) };
const EASTERN = ['school01$cla04', 'school01$cla05', 'school01$cla06'];

const log = (message: string, ...values: unknown[]) => {
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(message, ...values);
};

function putUpSign(room: string, { x, z, rotation } = EASTERN.includes(room) ? FACING_EAST : FACING_SOUTH) {
    const node = byNamegetTransform(room);
    if (!node) return;
    const { position } = node;
    const place = [position.x + x, position.y + 0.1, position.z + z];
    const props = { width: 100, height: 100, text: room, image: 'bg_bake', color: '#fff' };
    MixGuiManage.createMixGui(ON_STRIKE, place, props, 'bg_bake', 6, rotation);
}

/** Shows a sample sign; for the browser's console. */
export const tryOutSign = () => putUpSign('school01$cla01', { ...FACING_SOUTH, x: 5, z: 5 });

function markStudent(uname: string | null | undefined) {
    const node = uname ? byNamegetTransform(uname) : undefined;
    if (uname && node) createMixTip('staticText', { eid: uname, node }, '', 'tb_bake', 2, '#FFFFFF');
}

/** Shows signs at classrooms on strike, and labels over striking students. */
export class StopClassShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    private strikes = () => this.world.single(ClassStateC);

    @listenModify(StopClassShowCmdC)
    showStopClassMixGui({ field }: ModifyEvent) {
        if (field !== 'id') return;
        const { id } = this.world.single(StopClassShowCmdC);
        log('罢课的学生id', id);
        if (id) markStudent(byEidgetRealUname(id));
    }

    @listenModify(ClassStateC)
    updateRoomState({ field }: ModifyEvent) {
        const { info, roomList } = this.strikes();
        if (field === 'roomList') {
            for (const room of roomList) this.clear(room);
            this.strikes().resetStuMap();
        } else if (info.room && info.state) {
            putUpSign(info.room);
            log(`${info.room}罢课`);
        } else if (info.room) {
            this.clear(info.room);
            log(`${info.room}解除罢课`);
        }
    }

    private clear(room: string) {
        MixGuiManage.recycleMixGui(room, ON_STRIKE);
        MixGuiManage.recycleMixGui(this.strikes().getStuMap(room), 'staticText');
    }

    @listenModify(LoginMainEndCmdC)
    loadStopClassMixGui() {
        if (!this.world.single(LoginMainEndCmdC).state) return;
        for (const [room, state] of this.strikes().getClassMap()) if (state === ON_STRIKE) putUpSign(room);
        for (const uname of this.strikes().getStuMap().values()) markStudent(uname);
    }
}
