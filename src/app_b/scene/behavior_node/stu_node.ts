import { save_con } from 'app_a/cmd/data_con';
import { PRE_POINT } from 'app_b/constant/lineup_con';
import { NpcType } from 'app_b/constant/npc_con';
import { BORROWING_CYCLE } from 'app_b/ecs/component/class_store_c';
import { BuffCmdSingle } from 'app_b/ecs/component/school_cmd_c';
import { pickByLife } from 'app_b/utils/dice_tool';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { getSpecifyNeighbor } from 'app_b/utils/path_tool';
import {
    type BehaviorNodeCfg,
    type BehaviorTree,
    ConditionNode,
    type NodeParent,
    type Result,
} from 'zu_common/scene/component/behavior';
import { ZUSYS } from 'zu_sys/index';
import { ActionNode, findPlace, isBuilt, isWalking, nextArrivalCheck, setTarget, startWalking } from './action_node';
import {
    clearWaitRecoveryModel,
    getMultiSceneFreeData,
    getMultiSceneFreeDataByEid,
    getSingleSceneFreeData,
    hasEnrolled,
    playAnimation,
    schoolControlNpc,
    stopNpcMove,
    stuEnrolmentSuccess,
    unameOf,
} from './nodeTree_tool';
import { clearForEvent, GUIDED_STUDENTS, UseNode } from './npc_node';

const MODULE = 'app_b/scene/behavior_node/stu_node';

// ---- lessons, sleep and events

const SLEEP_EVENTS: ReadonlySet<string> = new Set(['npcInteract', 'globalSchoolState', 'npcEvent']);

/** Sits, sleeps, plays or takes part in an event for a while. The player can end an event early. */
export class StudentSleepNode extends UseNode {
    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        if (this.used === 'doze_off') this.kept = ['eff_book01', 'eff_book02'];
    }

    /** At a desk, makes the student count for the knowledge of the class again, in case of an earlier truancy. */
    override enter1(tree: BehaviorTree): Result {
        if (this.used === 'class_sit') {
            getSingleSceneFreeData(tree, 'npcKnowledgeDirtyCmd').info = { eid: tree.entity, add: true };
        }
        return super.enter1(tree);
    }

    override waitEvent() {
        return SLEEP_EVENTS;
    }

    override eventEnter1(tree: BehaviorTree, key: string): Result {
        if (key === 'npcEvent') clearForEvent(tree);
        if (key !== 'globalSchoolState') return false;
        const schoolState = getSingleSceneFreeData(tree, 'globalSchoolState').get() ?? '';
        return schoolControlNpc(tree, schoolState, getSingleSceneFreeData(tree, 'timeline'));
    }
}

const CAUGHT: ReadonlySet<string> = new Set(['npcInteract']);

/** Runs away, or walks to the Thinking room. Only the player can stop a student who runs away. */
export class StudentMoveTo extends ActionNode {
    isTruancy = false;

    protected override configure({ isTruancy, state }: BehaviorNodeCfg) {
        this.isTruancy = !!isTruancy;
        this.state = state ?? '';
    }

    override enter1(tree: BehaviorTree): Result {
        startWalking(tree);
        if (getMultiSceneFreeData(tree, 'behaviorState').get() !== 'go_lineup') {
            playAnimation(tree, this.isTruancy ? 'escape' : 'walk');
        }
        return undefined;
    }

    override waitNextTime(tree: BehaviorTree) {
        return nextArrivalCheck(tree);
    }

    override waitEvent() {
        return CAUGHT;
    }

    override timeEnter1(tree: BehaviorTree): Result {
        if (isWalking(tree)) return undefined;
        playAnimation(tree, 'idle');
        return true;
    }

    override eventEnter1(tree: BehaviorTree): Result {
        stopNpcMove(tree);
        return false;
    }
}

/** Lets the player end the student's event with a tap. */
export class SetUpStuInteractiveWaitTypeNode extends ActionNode {
    protected override configure({ state }: BehaviorNodeCfg) {
        this.state = state;
    }

    override enter1(tree: BehaviorTree): Result {
        const interaction = getMultiSceneFreeData(tree, 'npcInteract');
        if (ZUSYS.Log.cc.warn(MODULE)) {
            ZUSYS.Log.log('setUpStuInteractiveWaitTypeNode set before', interaction.getWait());
        }
        if (interaction.getWait() === this.state) {
            if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('已经是相同的等待交互');
            return true;
        }
        interaction.creat(this.state);
        getSingleSceneFreeData(tree, 'effectPlayCmd').setInteract(tree.entity, this.state, 'eff_dianji');
        if (this.state === 'play_truant') {
            getSingleSceneFreeData(tree, 'npcKnowledgeDirtyCmd').info = { eid: tree.entity, add: false };
        }
        return true;
    }
}

/** Reports the end of an event. The system that started the event sets the student's next state. */
export class StuEventAutoEndNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        getSingleSceneFreeData(tree, 'npcInteractEnevtEndCmd').eidEnd(tree.entity);
        return true;
    }
}

/** Reports that a student has arrived where an event of two students begins. */
export class StuWaitEventStartNode extends ActionNode {
    eventName: string | null = null;

    protected override configure({ eventName }: BehaviorNodeCfg) {
        this.eventName = eventName ?? null;
    }

    override enter1(tree: BehaviorTree): Result {
        if (!this.eventName) {
            getMultiSceneFreeData(tree, 'behaviorState').set(null);
            return false;
        }
        getSingleSceneFreeData(tree, 'npcStartWaitEventCmd').startWait(tree.entity, this.eventName);
        return true;
    }
}

/** Card whose character can let students out of the Thinking room. */
const KIND_CARD = 3;

export class ArrvingBlackrooming extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const behavior = getMultiSceneFreeData(tree, 'behaviorState');
        // The card's character has released the student on the way here.
        if (behavior.get() !== 'go_blackroom') return false;
        getMultiSceneFreeData(tree, 'npcFreeData').setSpecial('punish', true);
        save_con.world.single(BuffCmdSingle).setInfo(KIND_CARD, null);
        // The card's character usually waits at the door. Then the student may already leave again.
        return behavior.get() === 'go_blackroom';
    }
}

/** Ends the punishment of a student who leaves the Thinking room. */
export class LeaveBlackroom extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        getMultiSceneFreeData(tree, 'npcFreeData').setSpecial('punish', false);
        return true;
    }
}

// ---- the library

/** Id of the book that the library's guide uses. */
const GUIDE_BOOK = 10201;

/** Chooses a book. */
export class StudentBorrowBook extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const { libraryStep } = getSingleSceneFreeData(tree, 'newBieStepStorC');
        if (isUnderWay(libraryStep)) {
            data.setBehavior('borrowSuccess', GUIDE_BOOK);
            return true;
        }
        const library = getSingleSceneFreeData(tree, 'libraryBooksStorC');
        const missing = library.getLockBookList();
        const books = library.getBooks();
        if (library.getCount() === BORROWING_CYCLE && missing.length > 0) data.setBehavior('borrowFail', missing[0]);
        else if (books.length > 0) data.setBehavior('borrowSuccess', pickByLife(books));
        library.recordCount();
        return true;
    }
}

/** Shows which book the student borrows, or which one the library lacks. */
export class ShowBorrowBookIcon extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const found = data.getBehaviorData<number>('borrowSuccess');
        const book = found || data.getBehaviorData<number>('borrowFail');
        if (book) {
            getSingleSceneFreeData(tree, 'effectPlayCmd').setInteract(tree.entity, `book_${book}`, 'eff_dianji', true);
            data.setBehavior(found ? 'borrowSuccess' : 'borrowFail', null);
        }
        getSingleSceneFreeData(tree, 'npcExpressionCmd').setExpression(tree.entity, found ? 'happy' : 'angry', false);
        if (!found) getMultiSceneFreeData(tree, 'behaviorState').set('go_classroom');
        return !!found;
    }
}

// ---- enrolling and leaving

/** Sends enrolled students to class; returns true for all others. */
export class CheckEnrolmentBefore extends ConditionNode {
    override condition(tree: BehaviorTree): boolean {
        if (!hasEnrolled(getMultiSceneFreeData(tree, 'npcFreeData'))) return true;
        getMultiSceneFreeData(tree, 'behaviorState').set('go_classroom');
        return false;
    }
}

/** Enrols a student who has paid the fee. Succeeds only if there is no classroom: the student then leaves. */
export class CheckEnrolmentEnd extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        if (!isBuilt(tree, data.getFreeData('classRoom'))) {
            getSingleSceneFreeData(tree, 'npcExpressionCmd').setExpression(tree.entity, 'angry', false);
            return true;
        }
        stuEnrolmentSuccess(tree, data);
        getMultiSceneFreeData(tree, 'behaviorState').set('go_classroom');
        if (!isBuilt(tree, data.getFreeData('classDesk'))) data.setSpecial('notDesk', true);
        return false;
    }
}

/** Keeps enrolled students, who stay out of sight. Succeeds for all other characters, which are then removed. */
export class LeaveEndCheckEndNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        if (getMultiSceneFreeData(tree, 'npcType').ftype !== NpcType.stu) return true;
        if (getMultiSceneFreeData(tree, 'npcFreeData').getFreeData('enrolment') === '0') return true;
        getMultiSceneFreeData(tree, 'behaviorState').set(null);
        return false;
    }
}

/** Removes the character, which also ends its behaviour tree. */
export class DestoryOneself extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        clearWaitRecoveryModel(tree);
        getSingleSceneFreeData(tree, 'npcDestroyCmd').info = { eid: tree.entity };
        return undefined;
    }
}

// ---- in class and at the table

/** Lets a resting student check whether the classroom lacks something. */
export class RestGuide extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        getSingleSceneFreeData(tree, 'npcSpecialCheckCmd').reqCheck(tree.entity, 'go_rest');
        return true;
    }
}

/** Targets the cell beside a random seat, to wait there for a free one. */
export class SpecifiedLineupByusedRandomNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const index = getSingleSceneFreeData(tree, 'entryIndex');
        const point = index.getEntryByUname(PRE_POINT.CAN01_LINEUP_BYUSED_UNAME) ?? 0;
        const seats = [...(getMultiSceneFreeDataByEid(tree, point, 'lineUp')?.byUsedMap.keys() ?? [])];
        const seat = seats.length > 0 ? index.getUnameByEntry(pickByLife(seats)) : undefined;
        const place = seat && findPlace(tree, seat);
        if (!place) return false;
        setTarget(tree, getSpecifyNeighbor(place, 1, 0), seat);
        return true;
    }
}

const SITTING_MS = 3000;

/** Sits down, and goes to rest after a while. In the first guide, the first student goes to drink once instead. */
export class AppointStuActionNode extends ActionNode {
    animationKey = 'idle';

    protected override configure({ animationKey = 'idle' }: BehaviorNodeCfg) {
        this.animationKey = animationKey;
    }

    override enter1(tree: BehaviorTree): Result {
        playAnimation(tree, this.animationKey);
        getMultiSceneFreeData(tree, 'behaviorState').set(null);
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const guide = getSingleSceneFreeData(tree, 'newBieStepStorC');
        const isThirsty = guide.isNewbie && guide.waterdisFlag && unameOf(tree) === GUIDED_STUDENTS[0];
        data.setBehavior('afterDormancy', isThirsty ? 'go_waterdis' : 'go_rest');
        data.setBehavior('dormancyTime', isThirsty ? null : SITTING_MS);
        if (isThirsty) guide.waterdisFlag = false;
        return isThirsty;
    }
}
