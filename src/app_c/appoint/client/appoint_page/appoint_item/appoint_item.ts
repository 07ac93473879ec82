import { popNew } from 'app_a/util/open';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { byNamegetTransform, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { guide, isGuided, isLedToExam } from 'app_c/decoration/guides';
import { notify } from 'zu_gui/widget/event';
import type { Classroom } from '../classroom';

type PostKey = 'Master' | 'Math' | 'Chinese';

interface Props {
    info: Classroom;
    /** Index of the classroom. */
    idx: number;
    isNewbie: boolean;
    isMidEaxmNewbie: number;
}

/** Step of the exam guide at which a maths teacher is appointed. */
const MATH_STEP = 7;
/** Step of the exam guide at which a class master is appointed. */
const MASTER_STEP = 8;

/** Shows one classroom: its posts, and what its students learn. */
export class AppointItem extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        const { isNewbie, middleEaxmStep } = guide();
        Object.assign(this.props, { isNewbie, isMidEaxmNewbie: middleEaxmStep });
    }

    /** The posts, in the order in which they are shown. */
    get posts() {
        const { info, idx, isNewbie, isMidEaxmNewbie } = this.props;
        const { master, math, chinese } = info.teaInfo;
        const isFirst = idx === 0;
        return [
            { key: 'Master', post: master, isPointed: isFirst && isMidEaxmNewbie === MASTER_STEP },
            { key: 'Math', post: math, isPointed: isFirst && isMidEaxmNewbie === MATH_STEP },
            { key: 'Chinese', post: chinese, isPointed: isNewbie },
        ];
    }

    get scores() {
        const { math, addMath, chinese, addChinese } = this.props.info;
        return [
            { name: '数学', icon: 'abacus', score: math, bonus: addMath },
            { name: '语文', icon: 'lesson', score: chinese, bonus: addChinese },
        ].map((one) => ({ ...one, withBonus: (one.score + one.bonus).toFixed(1) }));
    }

    /** `holder` is 0 for an open post. */
    appointTea(sub: PostKey, holder: number) {
        if (isGuided()) {
            if (sub !== this.guidedPost()) return;
            notify(this.parentNode, 'ev-close');
        }
        popNew('app_c-appoint-client-appoint_list-appoint_list', {
            sub,
            classIdx: this.props.idx,
            currId: holder || null,
        });
    }

    unlock(can: boolean) {
        if (!can || isGuided()) return;
        const areaPrefix = `cla0${this.props.idx + 1}lock`;
        const uname = `school01$${areaPrefix}`;
        const place = byNamegetTransform(uname)?.position;
        roomGuide(uname);
        if (place) Interaction.cameraMoveToTarget({ x: place.x, z: place.z - 8 }, false);
        const dialog = 'app_c-decoration-client-unlock_areaRoom-unlock_areaRoom';
        popNew(dialog, { areaPrefix, taskTips: true });
        notify(this.parentNode, 'ev-unlock');
    }

    showSkill() {
        const { skillName, skillDes } = this.props.info;
        popNew('app_c-appoint-client-appoint_page-skillInfo-skillInfo', { skillName, skillDes });
    }

    private guidedPost(): PostKey {
        if (!isLedToExam()) return 'Chinese';
        return guide().middleEaxmStep === MATH_STEP ? 'Math' : 'Master';
    }
}
