import { getOverBt, npc } from 'app_b/scene/behavior_temp/basis_tool';
import { ChefCompleteNode } from 'app_b/scene/behavior_temp/chef_node';
import { FinanceCompleteNode } from 'app_b/scene/behavior_temp/finance_node';
import { SpecialNpcCompleteNode } from 'app_b/scene/behavior_temp/special_node';
import { StudentCompleteNode } from 'app_b/scene/behavior_temp/student_node';
import { TeacherCompleteNode } from 'app_b/scene/behavior_temp/teacher_node';
import { UniversalNode } from 'app_b/scene/behavior_temp/universal_node';
import type { BehaviorNodeCfg } from 'zu_common/scene/component/behavior';

const guardOf = ({ preCondition }: BehaviorNodeCfg): string | null => preCondition?.value ?? null;

/**
 * Builds the behaviour tree of a role: a loop over branches, each for one behaviour state. A state without a branch is
 * logged as an error, and reset so that the character continues with the school day.
 */
const role = (...children: BehaviorNodeCfg[]): BehaviorNodeCfg => {
    const lost = {
        class: 'AndNode',
        preCondition: npc('FilterCondition', { value: children.map(guardOf) }),
        children: [getOverBt(null)],
    };
    return { class: 'LoopNode', args: [], resetNodes: [], child: { class: 'OrNode', children: [...children, lost] } };
};

const { goHome, enterSchool, standby, leaveEndCheck } = UniversalNode;
const student = StudentCompleteNode;
const teacher = TeacherCompleteNode;
const chef = ChefCompleteNode;
const visitor = SpecialNpcCompleteNode;

const VISIT = 300_000;
const PARENT_STOP = 5000;

/** Behaviour trees by role. */
export const globalBtLibList: Record<string, BehaviorNodeCfg>[] = [
    {
        student: role(
            goHome('go_leaveEndCheck'),
            enterSchool('go_classroom'),
            standby(),
            leaveEndCheck(),
            student.enrolment(),
            student.enrolmentEndCheck(),
            student.goClass(),
            student.dozeOff(),
            student.stopClass(),
            student.startClass(),
            student.playTruant(),
            student.specialLeave(),
            student.eveningStudy(),
            student.eat(),
            student.eatOk('go_shop'),
            student.eatErr('go_shop'),
            student.getMeal(),
            student.playground(),
            student.horizontal(),
            student.couInjured(),
            student.playgroundRandom(),
            student.checkError(),
            student.guideUnlock(),
            student.rest(),
            student.goShop('go_classroom'),
            student.goDrink(),
            student.goLocker(),
            student.goToilet(),
            student.goLibrary('go_eveningStudy', 'go_classroom'),
            student.goWashbasin(),
            student.goBlackroom(),
            student.goCybercafe(),
        ),
    },
    {
        teacher: role(
            teacher.office(),
            teacher.officeRandom(),
            teacher.haveClass(),
            teacher.teaWork(),
            goHome(),
            enterSchool('go_processing_jobs'),
            standby(),
        ),
    },
    { chef: role(chef.cookDinner(), chef.goKitchen(), goHome(), enterSchool('go_kitchen'), standby()) },
    { finance: role(FinanceCompleteNode.goFinancialWork(), goHome(), enterSchool('go_counter'), standby()) },
    { pol_director: role(visitor.goTeachingoffice(), visitor.stop(), standby()) },
    {
        dep_director: role(
            teacher.office(),
            teacher.officeRandom(),
            visitor.patrol(),
            goHome(),
            enterSchool('go_processing_jobs'),
            standby(),
        ),
    },
    { tru_chef: role(goHome(), standby()) },
    { give_money: role(goHome('go_leaveEndCheck'), leaveEndCheck(), visitor.intoSchool(), standby(VISIT)) },
    {
        stu_parent: role(
            visitor.stuParentMoveLeft(),
            visitor.stuParentMoveRight(),
            goHome('go_leaveEndCheck'),
            leaveEndCheck(),
            standby(PARENT_STOP),
        ),
    },
];

/** Behaviour states that have a branch, by role. */
export const statesOfRoles: Record<string, (string | null)[]> = Object.fromEntries(
    globalBtLibList
        .flatMap((trees) => Object.entries(trees))
        .map(([name, { child }]) => [name, (child?.children ?? []).slice(0, -1).map(guardOf)]),
);
