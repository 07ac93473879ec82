import { ByUsedC, LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import {
    AppointMasterCmdC,
    AppointNpcCmdC,
    DestroyAdNpcCmdC,
    NpcBehaviorEndCmdC,
    NpcCreateCmdC,
    NpcDestroyCmdC,
    NpcEnrolmentEndCmdC,
    NpcExpressionCmdC,
    NpcKnowledgeDirtyCmdC,
    NpcMoodShowC,
    NpcMoodVariationCmdC,
    NpcStopClassCmdC,
    NpcTotalMoodC,
    RecruitNpcCmdC,
    StopClassShowCmdC,
    UnlockBreakC,
} from 'app_b/ecs/component/npc_cmd_c';
import {
    BehaviorState,
    NpcAchievementC,
    NpcAttrC,
    NpcDirectionC,
    NpcDormancyStateC,
    NpcEventC,
    NpcFreeDataC,
    NpcIdxC,
    NpcInteractC,
    NpcMoodC,
    NpcPositionUpdateCmdC,
    NpcTypeC,
} from 'app_b/ecs/component/npc_fun_c';
import {
    AnimationPlayCmdC,
    CameraFollowTargetCmdC,
    EffectPlayCmdC,
    LastLoadSceneModelCmdC,
    LoadSceneModelRenderCmdC,
    NpcDirectionShowCmdC,
    NpcHideFlagShowCmdC,
    PreExtModelShowCmdC,
    RecoveryPreModelCmdC,
    StageRewardStartCmdC,
    TipShowCmdC,
    UseDirectionC,
} from 'app_b/ecs/component/scene_fun_c';
import { LightAnimationCmdC, ModelObjC, SceneShadowControlCmdC } from 'app_b/ecs/component/scene_show_c';
import {
    AdvertCmdC,
    AreaRoomUnlockCmd,
    BuffCmdSingle,
    BuffUpdataCmdSingle,
    CardCmdSingle,
    DoubleProfitCmdC,
    FacilitiesUnlockCmd,
    FlyersEventCmdC,
    FlyersGiftCmdC,
    GraduationCmdC,
    HandleTaskCmd,
    InterNetBarStateC,
    InternetPrizeCmdC,
    LearnedCmdC,
    LuckDrawCmdSingle,
    MarketGetCmdC,
    OpenInternetCardCmdC,
    PurseCmdC,
    RefreshLuckDrawCmd,
    RefreshRecruitCmdC,
    RewardGetCmdC,
    SaveCmd,
    SkillCmdC,
    SpecialUnlockBookCmd,
    TaskReceiveCmdC,
    UnlockBookCmd,
} from 'app_b/ecs/component/school_cmd_c';
import {
    BehaviorUseTime,
    ClickLeftBtnCmdC,
    ContinuedCreateTimeCmdC,
    FirstInitSceneNodeLibCmdC,
    FlyersResultC,
    FoodNumC,
    GraduationNumC,
    InterNetBarC,
    KnowledgeChangeCmdC,
    LoginMainEndCmdC,
    MoneyChangesC,
    MsgCmdC,
    NoviceShowCmdC,
    NpcInteractEnevtEndCmdC,
    NpcInteractPickCmdC,
    NpcStartWaitEventCmdC,
    RevenueTimeStampCmdC,
    SalaryStoreC,
    SceneDataUpdateLoadCmdC,
    SkippingNightCmdC,
    SpecialUnlockBookControlCmdC,
    SwitchSchoolStateCmdC,
    UnlockAreaRoomControlCmdC,
    UnlockBookControlCmdC,
} from 'app_b/ecs/component/school_fun_c';
import {
    AppointState,
    ExamReportC,
    FacilitiesUnlockState,
    FlyersShowC,
    GraduationShowC,
    InternetShowCmdC,
    KnowledgeShowC,
    LuckDrawStautaSingle,
    RecruitNpcState,
    RedPointState,
    SendMoneyState,
    StopClassShowC,
    TaskReceivState,
    TeacherLeveupShowC,
    TrrigleDialog,
} from 'app_b/ecs/component/school_show_c';
import { AdBuffC, BuffC } from 'app_b/scene/component/buff_c';
import {
    ClassRoomPriorityListC,
    NpcGuideStateC,
    NpcGuideUnlockCmdC,
    NpcSpecialCheckCmdC,
} from 'app_b/scene/component/guide_unlock_c';
import { NpcPatrolNum, SpecialNpcC } from 'app_b/scene/component/npc_c';
import { RewardC, RewardStateC } from 'app_b/scene/component/reward_c';
import { CardInfoSingle, EconomyC, EmotionControlC, RandomC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { Ext } from 'app_b/utils/path_tool';
import { AreaEventC } from 'zu_common/scene/component/common';
import type { Class, Component } from 'zu_utils/util/ecs';

type Components = Record<string, Class<Component>>;
type Singles = Record<string, new () => object>;

// Components, singles and systems of the school's world, in the order of registration. Systems registered first are
// notified first. The save, the command log and the behaviour trees find the stores by these keys.

/**
 * Components of characters, queues and facilities. The saved stores are registered after them, and then the save is
 * read.
 */
export const characterComponents: Components = {
    npcType: NpcTypeC,
    npcIdx: NpcIdxC,
    npcMood: NpcMoodC,
    npcInteract: NpcInteractC,
    npcFreeData: NpcFreeDataC,
    behaviorState: BehaviorState,
    npcEvent: NpcEventC,
    npcDirection: NpcDirectionC,
    npcDormancyStateC: NpcDormancyStateC,
    lineUp: LineUpC,
    byUsed: ByUsedC,
    areaEvent: AreaEventC,
    npcAttrC: NpcAttrC,
    npcAchievementC: NpcAchievementC,
    npcPositionUpdateCmd: NpcPositionUpdateCmdC,
};

/** Commands and notifications between systems, and some shared data. */
export const functionalSingles: Singles = {
    firstInitSceneNodeLibCmd: FirstInitSceneNodeLibCmdC,
    sceneDataUpdateLoadCmd: SceneDataUpdateLoadCmdC,
    behaviorUseTime: BehaviorUseTime,
    continuedCreateTimeCmd: ContinuedCreateTimeCmdC,
    switchSchoolStateCmd: SwitchSchoolStateCmdC,
    cameraFollowTargetCmd: CameraFollowTargetCmdC,
    recoveryPreModelCmd: RecoveryPreModelCmdC,
    animationPlayCmd: AnimationPlayCmdC,
    effectPlayCmd: EffectPlayCmdC,
    tipShowCmd: TipShowCmdC,
    stageRewardStartCmd: StageRewardStartCmdC,
    sceneShadowControlCmd: SceneShadowControlCmdC,
    npcBehaviorEndCmd: NpcBehaviorEndCmdC,
    npcMoodVariationCmd: NpcMoodVariationCmdC,
    npcCreateCmd: NpcCreateCmdC,
    npcDestroyCmd: NpcDestroyCmdC,
    npcInteractPickCmd: NpcInteractPickCmdC,
    npcInteractEnevtEndCmd: NpcInteractEnevtEndCmdC,
    npcStartWaitEventCmd: NpcStartWaitEventCmdC,
    npcHideFlagShowCmd: NpcHideFlagShowCmdC,
    npcDirectionShowCmd: NpcDirectionShowCmdC,
    npcGuideUnlockCmd: NpcGuideUnlockCmdC,
    npcGuideState: NpcGuideStateC,
    npcSpecialCheckCmd: NpcSpecialCheckCmdC,
    npcKnowledgeDirtyCmd: NpcKnowledgeDirtyCmdC,
    npcExpressionCmd: NpcExpressionCmdC,
    npcMoodShowC: NpcMoodShowC,
    npcStopClassCmdC: NpcStopClassCmdC,
    npcEnrolmentEndCmd: NpcEnrolmentEndCmdC,
    useDirection: UseDirectionC,
    unlockBreak: UnlockBreakC,
    lightAnimationCmd: LightAnimationCmdC,
    destroyAdNpcCmd: DestroyAdNpcCmdC,
    cardCmdC: CardCmdSingle,
    buffUpdataCmdSingle: BuffUpdataCmdSingle,
    revenueTimeStampCmd: RevenueTimeStampCmdC,
    skippingNightCmd: SkippingNightCmdC,
    knowledgeShowC: KnowledgeShowC,
    knowledgeChangeCmd: KnowledgeChangeCmdC,
    noviceShowCmdC: NoviceShowCmdC,
    graduationCmd: GraduationCmdC,
    graduationShowC: GraduationShowC,
    examReportC: ExamReportC,
    stopClassShowC: StopClassShowC,
    flyersShowC: FlyersShowC,
    msgCmdC: MsgCmdC,
    sendMoneyState: SendMoneyState,
    classRoomPriorityList: ClassRoomPriorityListC,
    stopClassShowCmdC: StopClassShowCmdC,
    internetShowCmdC: InternetShowCmdC,
    teacherLeveupShowC: TeacherLeveupShowC,
};

/** Commands of the player, and the log's records of money (`purseCmd`) and knowledge (`learnedCmd`). */
export const commandSingles: Singles = {
    taskReceiveCmd: TaskReceiveCmdC,
    facilitiesUnlockCmd: FacilitiesUnlockCmd,
    areaRoomUnlockCmd: AreaRoomUnlockCmd,
    recruitNpcCmd: RecruitNpcCmdC,
    rewardGetCmd: RewardGetCmdC,
    skillCmd: SkillCmdC,
    marketGetCmd: MarketGetCmdC,
    doubleProfitCmd: DoubleProfitCmdC,
    handleTaskCmd: HandleTaskCmd,
    saveCmd: SaveCmd,
    advertNpcCmd: AdvertCmdC,
    flyersEventCmdC: FlyersEventCmdC,
    appointNpcCmd: AppointNpcCmdC,
    refreshRecruitCmdC: RefreshRecruitCmdC,
    appointMasterCmdC: AppointMasterCmdC,
    openInternetCardCmdC: OpenInternetCardCmdC,
    interNetBarStateC: InterNetBarStateC,
    unlockBookCmd: UnlockBookCmd,
    specialUnlockBookCmd: SpecialUnlockBookCmd,
    internetPrizeCmd: InternetPrizeCmdC,
    purseCmd: PurseCmdC,
    learnedCmd: LearnedCmdC,
    flyersGiftCmd: FlyersGiftCmdC,
};

/** 3D models of entities. */
export const sceneComponents: Components = { modelObjC: ModelObjC };

/** Requests to the renderer, and whether the player sees the school (`loginMainEndCmd`). */
export const sceneSingles: Singles = {
    loadSceneModelRenderCmd: LoadSceneModelRenderCmdC,
    lastLoadSceneModelCmd: LastLoadSceneModelCmdC,
    preExtModelShowCmd: PreExtModelShowCmdC,
    loginMainEndCmd: LoginMainEndCmdC,
};

/** State of the school, results of commands, and some commands. */
export const stateSingles: Singles = {
    timeline: TimelineC,
    emotionControl: EmotionControlC,
    economyC: EconomyC,
    ext: Ext,
    buffC: BuffC,
    npcPatrolNum: NpcPatrolNum,
    unlockAreaRoomControlCmd: UnlockAreaRoomControlCmdC,
    facilitiesUnlockState: FacilitiesUnlockState,
    taskReceivState: TaskReceivState,
    recruitNpcState: RecruitNpcState,
    appointState: AppointState,
    cardInfoSingle: CardInfoSingle,
    luckDrawCmdSingle: LuckDrawCmdSingle,
    luckDrawStautaSingle: LuckDrawStautaSingle,
    randomC: RandomC,
    specialNpcC: SpecialNpcC,
    buffCmdSingle: BuffCmdSingle,
    redPointState: RedPointState,
    trrigleDialog: TrrigleDialog,
    reward: RewardC,
    rewardState: RewardStateC,
    adBuff: AdBuffC,
    flyersResultC: FlyersResultC,
    salaryStoreC: SalaryStoreC,
    moneyChangesC: MoneyChangesC,
    graduationNum: GraduationNumC,
    totalMoodC: NpcTotalMoodC,
    foodNumC: FoodNumC,
    refreshLuckDrawCmd: RefreshLuckDrawCmd,
    interNetBarC: InterNetBarC,
    unlockBookControlCmdC: UnlockBookControlCmdC,
    specialUnlockBookControlCmdC: SpecialUnlockBookControlCmdC,
    clickLeftBtnCmdC: ClickLeftBtnCmdC,
};

/** A system, as "class@module". It can listen to everything registered before it. */
export type SystemPlace = `${string}@${string}`;

/** Systems with the rules of the school. They also run in replays. */
export const ruleSystems: Record<string, SystemPlace> = {
    // Logs the money before other systems change it.
    schoolPurseSys: 'SchoolPurseSys@app_b/scene/system/school_purse_sys',
    schoolFunSys: 'SchoolFunSys@app_b/ecs/system/school_fun_sys',
    schoolLineUpSys: 'SchoolLineUpSys@app_b/scene/system/school_scene_sys',
    schoolOfflineSys: 'SchoolOfflineSys@app_b/scene/system/school_offline_sys',
    schoolLoadSys: 'SchoolLoadSys@app_b/scene/system/school_load_sys',
    schoolLogicSys: 'SchoolLogicSys@app_c/ecs/system/school_logic_sys',
    schoolAddSys: 'SchoolAddSys@app_b/scene/system/school_add_sys',
    lineupSys: 'LineUpSys@app_b/scene/system/school_lineup_sys',
    byUsedSys: 'ByUsedSys@app_b/scene/system/school_used_sys',
    npcLogicSys: 'NpcLogicSys@app_b/ecs/system/npc_fun_sys',
    npcMoodSys: 'NpcMoodSys@app_b/ecs/system/npc_mood_sys',
    npcAttrSys: 'NpcAttrSys@app_b/ecs/system/npc_attr_sys',
    npcStoreSys: 'NpcStoreSys@app_b/ecs/system/npc_store_sys',
    buffSys: 'BuffSys@app_b/scene/system/school_buff_sys',
    rewardSys: 'RewardSys@app_b/scene/system/school_reward_sys',
    knowledgeSys: 'SchoolKnowledgeSys@app_b/scene/system/school_knowledge_sys',
    adSys: 'AdSys@app_b/scene/system/school_ad_sys',
    graduationSys: 'GraduationSys@app_b/scene/system/school_graduation_sys',
    flyersSys: 'FlyersSys@app_b/scene/system/school_flyers_sys',
    npcStopClassSys: 'NpcStopClassSys@app_b/ecs/system/npc_stopClass_sys',
    schoolRecruitSys: 'SchoolRecruitSys@app_b/scene/system/school_recruit_sys',
    levelSys: 'LevelSys@app_b/scene/system/school_level_sys',
    npcDormancySys: 'NpcDormancySys@app_b/ecs/system/npc_dormancy_sys',
    schoolInternetSys: 'SchoolInternetSys@app_b/scene/system/school_internet_sys',
    timeSys: 'TimeSys@app_b/scene/system/school_time_sys',
    enrollSys: 'EnrollSys@app_b/scene/system/school_enroll_sys',
};

/**
 * Rule systems that run in every frame, after the characters' behaviour. Listeners of the clock run within the step of
 * `timeSys`.
 */
export const ruleSteps = ['byUsedSys', 'timeSys', 'npcDormancySys'];

/**
 * Systems that only a running school needs. They are registered after the replay. Those under `screen` are left out if
 * there is no screen.
 */
export const liveSystems: Record<string, SystemPlace | { screen: SystemPlace }> = {
    cmdShowSys: { screen: 'CmdShowSys@app_c/ecs/system/cmd_show_sys' },
    schoolUISys: { screen: 'SchoolUISys@app_b/scene/system/school_ui_sys' },
    loadShowSys: { screen: 'LoadShowSys@app_b/ecs/system/load_show_sys' },
    modelShowSys: { screen: 'ModelShowSys@app_b/ecs/system/model_show_sys' },
    schoolShowSys: { screen: 'SchoolShowSys@app_b/ecs/system/school_show_sys' },
    npcEventSys: 'NpcEventSys@app_b/scene/system/npc_event_sys',
    rewardShowSys: { screen: 'RewardShowSys@app_c/ecs/system/reward_show_sys' },
    advertisementNpcSys: 'AdvertisementNpcSys@app_b/scene/system/advertisement_npc_sys',
    guideTimeSys: { screen: 'GuideTimeSys@app_b/ecs/system/guide_show_sys' },
    schoolSkipNightSys: 'SchoolNightSys@app_b/scene/system/school_night_sys',
    graduationShowSys: { screen: 'GraduationShowSys@app_c/ecs/system/graduation_show_sys' },
    offlineShowSys: { screen: 'OfflineShowSys@app_c/ecs/system/offline_show_sys' },
    knowledgeShowSys: { screen: 'KnowledgeShowSys@app_c/ecs/system/knowledge_show_sys' },
    schoolMoodShowSys: { screen: 'SchoolMoodShowSys@app_c/ecs/system/mood_show_sys' },
    guideUnlockSys: 'GuideUnlockSys@app_b/scene/system/guide_unlock_sys',
    schoolSaveSys: 'SchoolSaveSys@app_b/scene/system/school_save_sys',
    schoolRollingSys: { screen: 'SchoolRollingSys@app_c/ecs/system/school_rolling_sys' },
    stopClassShowSys: { screen: 'StopClassShowSys@app_c/ecs/system/stopclass_show_sys' },
    redPointSys: { screen: 'RedPointSys@app_c/ecs/system/red_point_sys' },
    internetBarShowSys: { screen: 'InternetBarShowSys@app_c/ecs/system/internetbar_show_sys' },
    leftBtnShowSys: { screen: 'LeftBtnShowSys@app_c/ecs/system/left_btn_sys' },
};

export const liveSteps = ['schoolRollingSys'];
