import { ClickLeftBtnCmdC } from 'app_b/ecs/component/school_fun_c';
import { TeacherLeveupShowC } from 'app_b/ecs/component/school_show_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type World } from 'zu_utils/util/ecs';
import { showTip } from './cmd_tips';

const MODULE = 'app_c/ecs/system/left_btn_sys';

interface LeftButton {
    showBtn(): void;
    hiddenBtn(): void;
}

/** Shows the button for messages that a teacher has reached a new level. Unread messages expire one by one. */
export class LeftBtnShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    private news = () => this.world.single(TeacherLeveupShowC);

    @listenModify(TeacherLeveupShowC)
    teacherlevelup() {
        const button = findScreen<LeftButton>('app_c-left_btn-left_btn');
        if (this.news().showOrHideState === 'show') {
            button?.showBtn();
            return;
        }
        button?.hiddenBtn();
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('隐藏左侧按钮');
    }

    @listenModify(TimelineC)
    autoHideBtnTimeOut() {
        const news = this.news();
        if (news.getMsg().length === 0) return;
        if (news.timer > 0) news.timer--;
        else news.getFirstMsg();
    }

    @listenModify(ClickLeftBtnCmdC)
    playerClickBtn() {
        const text = this.news().getMsg().length > 0 && this.news().getFirstMsg();
        if (text) showTip(text);
    }
}
