import type { World } from 'zu_utils/util/ecs';
import {
    ClassroomBindStoreC,
    ClassStateC,
    LibraryBooksStorC,
    RecruitListStoreC,
    SchoolSkillC,
    StopClassInfoC,
} from './class_store_c';
import {
    NpcStoreAchievementC,
    NpcStoreAttrC,
    NpcStoreBehaviorDataC,
    NpcStoreC,
    NpcStoreFreeDataC,
    NpcStoreMoodC,
    NpcStorePositionC,
    NpcStoreSpecialStateC,
} from './npc_store_c';
import type { Store } from './saved';
import { AcheveBindClassC, GlobalSchoolState } from './school_fun_c';
import {
    ActionStoreC,
    CurrencyStoreC,
    DecorationStoreC,
    DoubleProfitBuffC,
    FlyersC,
    GraduationC,
    KnowledgeC,
    LuckDrawInfoSingle,
    MarketMoneyC,
    NewBieStepStorC,
    RewardBuffC,
    RewardDueC,
    SchoolLevelC,
    StageStoreC,
    StarStoreC,
    StuEnrollStoreC,
    TaskStoreC,
} from './school_store_c';

/** Stores that a snapshot contains, by their key in the world. */
export const persistedStores: Record<string, new () => Store> = {
    newBieStepStorC: NewBieStepStorC,
    npcStoreC: NpcStoreC,
    decorationStoreC: DecorationStoreC,
    currencyStoreC: CurrencyStoreC,
    actionStoreC: ActionStoreC,
    taskStoreC: TaskStoreC,
    starStoreC: StarStoreC,
    stageStoreC: StageStoreC,
    rewardBuffC: RewardBuffC,
    doubleProfitBuffC: DoubleProfitBuffC,
    knowledgeC: KnowledgeC,
    graduationC: GraduationC,
    flyersC: FlyersC,
    recruitListStoreC: RecruitListStoreC,
    classroomBindC: ClassroomBindStoreC,
    schoolLevelC: SchoolLevelC,
    schoolSkillC: SchoolSkillC,
    luckDrawInfoSingle: LuckDrawInfoSingle,
    marketMoneyC: MarketMoneyC,
    npcStoreBehaviorDataC: NpcStoreBehaviorDataC,
    npcStoreFreeDataC: NpcStoreFreeDataC,
    npcStoreSpecialStateC: NpcStoreSpecialStateC,
    npcStorePositionC: NpcStorePositionC,
    npcStoreMoodC: NpcStoreMoodC,
    npcStoreAttrC: NpcStoreAttrC,
    npcStoreAchievementC: NpcStoreAchievementC,
    stopClassC: StopClassInfoC,
    classStateC: ClassStateC,
    libraryBooksStorC: LibraryBooksStorC,
    globalSchoolState: GlobalSchoolState,
    stuEnrollStoreC: StuEnrollStoreC,
    acheveBindClassC: AcheveBindClassC,
    rewardDueC: RewardDueC,
};

/** Must run before the snapshot is read and before listeners are added. */
export function registerPersistedStores(world: World) {
    for (const [key, Persisted] of Object.entries(persistedStores)) world.registerSingle(new Persisted(), key);
}
