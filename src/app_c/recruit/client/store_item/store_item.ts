import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { byNamegetRealPre } from 'app_b/utils/school_scene_tool';
import { inLines } from 'app_c/widget/tool/lines';
import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import type { Group } from '../recruit_details/recruit_details';

interface Props {
    info: Group[];
    isNewbie: boolean;
    dirty: boolean;
    /** Index of the group that is shown. */
    select: number;
    /** Number of classrooms that are built. */
    roomNum: number;
}

/** Type of staff of each group. With `rooms` classrooms, its places with an index below `free(rooms)` are unlocked. */
const PLACES: { npcType: number; free: (rooms: number) => number }[] = [
    { npcType: NpcType.tea, free: (rooms) => 2 * rooms },
    { npcType: NpcType.fin, free: () => Number.POSITIVE_INFINITY },
    { npcType: NpcType.che, free: (rooms) => rooms / 2 },
];

const PLACES_PER_LINE = 4;

export const recruitStoreForelet = new Forelet();

/** Shows the employees and the empty places of one group. */
export class RecruitStore extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        this.props.select = 0;
        this.props.roomNum = initAreaRoomList().filter((room) => byNamegetRealPre(room)).length;
    }

    get lines() {
        const { info, select, roomNum, isNewbie } = this.props;
        const free = PLACES[select].free(roomNum);
        const places = info[select].info.map((person, index) => ({
            index,
            person,
            isFree: index < free,
            isPointed: isNewbie && select === 0 && index === 0,
        }));
        return inLines(places, PLACES_PER_LINE);
    }

    switchNpcType(index: number) {
        if (!this.props.info[index]) return;
        this.props.select = index;
        this.paint();
    }

    /** Shows the employee in the tapped place. For a free place, opens the list of posts instead. */
    tapPlace(index: number) {
        const { info, select, roomNum } = this.props;
        const { npcType, free } = PLACES[select];
        if (info[select].info[index]) this.appointNpc(index);
        else if (index < free(roomNum)) this.switchRecruit(npcType);
    }

    private appointNpc(index: number) {
        const { info, select: typeIdx } = this.props;
        notify(this.parentNode, 'ev-appoint', { npcId: info[typeIdx].info[index]?.id, index, typeIdx });
    }

    private switchRecruit(npcType: number) {
        notify(this.parentNode, 'ev-switch', { npcType });
    }
}
