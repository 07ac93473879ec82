import { save_con } from 'app_a/cmd/data_con';
import { popTip } from 'app_a/util/open';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcAttrC, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { InterNetBarStateC } from 'app_b/ecs/component/school_cmd_c';
import { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getTeacherLevelCfg } from 'app_b/ecs/utils/cfg_tool';
import { MUSICPATH, playSound } from 'app_b/scene/manage/music_manage';
import { PageManage } from 'app_b/widget/utils/page_manage';
import type { InternetBarPage } from 'app_c/internet_bar/client/internet_bar';
import { staffOfType } from 'app_c/recruit/staff';
import { getMaxNum, getStuNum } from 'app_c/student_info/student_info';
import { Widget } from 'zu_gui/widget/widget';
import { Entity } from 'zu_utils/util/ecs';

const TABLE = 'app_c-internet_bar-client-internet_bar';
const STUDENTS = 3;
const BAR = 534;

interface Props {
    /** Students who were found. */
    stuNum: number;
    /** What the teacher has learnt on this level by now. */
    npcExp: number;
    /** How much of the way to the next level it is, in pixels. */
    progress: number;
    name: string;
    image: string;
    level: number;
    hasRisen: boolean;
    /** Whether everybody who comes finds a seat. */
    hasSeats: boolean;
}

/** What a game in the internet café has brought. The game ends with this page, whatever becomes of it. */
export class InternetOver extends Widget<Props> {
    override create() {
        super.create();
        const { world } = save_con;
        const { stuNum, teaId } = world.fetchData(InterNetBarC).data;
        const before = staffOfType(world, NpcType.tea).find(({ id }) => id === teaId);
        const found = STUDENTS - stuNum;
        const places = getMaxNum(world.fetchData(DecorationStoreC).data.info);
        const hasSeats = getStuNum(world.fetchData(Entity, NpcFreeDataC)) + found <= places;
        world.fetchData(InterNetBarStateC).data.game_state = 'end';

        const teacher = world.fetchData(Entity, NpcAttrC).get(teaId);
        const attribute = (name: string) => teacher?.getAttr<number>(name) ?? 0;
        const [level, npcExp] = [attribute('level'), attribute('exp')];
        const needed = getTeacherLevelCfg().get(level)?.exp || npcExp || 1;
        this.props = {
            ...{ stuNum: found, npcExp, level, hasSeats },
            progress: Math.round(BAR * Math.min(1, npcExp / needed)),
            name: before?.name ?? '老师',
            image: before?.image ?? 'teacher',
            hasRisen: !!before && level > before.level,
        };
    }

    override firstPaint() {
        super.firstPaint();
        if (this.props.stuNum > 0) return playSound(MUSICPATH.CHEER);
        popTip('app_a-widget-tips-tips', { text: '一个也没找到，下次再来吧！' });
        this.close();
    }

    close() {
        (PageManage.getPage(TABLE) as InternetBarPage | null)?.closePage();
        this.ok?.();
    }
}
