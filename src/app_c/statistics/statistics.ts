import { save_con } from 'app_a/cmd/data_con';
import { popNew } from 'app_a/util/open';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { byNamegetTransform, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { keepInSafeArea } from 'app_c/widget/tool/safe_area';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { HandlerResult } from 'zu_utils/util/event';
import { type RoomFigures, readMoney, readResults, readRooms } from './figures';

type Props = ReturnType<typeof readMoney> & {
    /** Selected tab: 1 for money and rooms, 2 for the school's level and the classes. */
    pageIdx: number;
    decorationList: RoomFigures[];
    achInfo: ReturnType<typeof readResults>;
};

const WIDGET_NAME = 'app_c-statistics-statistics';
/** Distance along the z axis from a room's lock to the camera's target. */
const CAMERA_OFFSET = 8;

export const statisticsForelet = new Forelet();

/** Statistics of the school, read once when the screen opens. */
export class Statistics extends Widget<Props> {
    override create() {
        super.create();
        PageManage.addPage(WIDGET_NAME, statisticsForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
        this.props = {
            ...readMoney(),
            decorationList: readRooms(),
            achInfo: readResults(),
            pageIdx: this.props.pageIdx || 1,
        };
        keepInSafeArea(this);
    }

    switchPage(page: number) {
        MusicManage.playSound(MUSICPATH.BUTTON);
        this.props.pageIdx = page;
        this.paint();
    }

    /** Opens a built room. For a room that can be built, moves the camera to its lock and offers to build it. */
    goroom(index: number) {
        const { uname, isUnlock, load } = this.props.decorationList[index];
        if (!isUnlock && load <= 0) return;
        this.closePage();
        if (save_con.world.single(DecorationStoreC).getUnlockList().includes(uname)) {
            Interaction.areaRoomHit(uname);
            return;
        }
        const lock = `${uname}lock`;
        roomGuide(lock);
        const node = byNamegetTransform(lock);
        if (node) Interaction.cameraMoveToTarget({ x: node.position.x, z: node.position.z - CAMERA_OFFSET }, false);
        popNew('app_c-decoration-client-unlock_areaRoom-unlock_areaRoom', { areaPrefix: lock, taskTips: true });
    }

    closePage() {
        close(this);
        return HandlerResult.BREAK_OK;
    }
}
