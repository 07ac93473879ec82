import { open } from 'app_a/util/open';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { LightAnimationCmdC, ModelObjC } from 'app_b/ecs/component/scene_show_c';
import { GlobalSchoolState, MsgCmdC } from 'app_b/ecs/component/school_fun_c';
import { TrrigleDialog } from 'app_b/ecs/component/school_show_c';
import { MarketMoneyC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { MUSICPATH } from 'app_b/scene/manage/music_manage';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { AnimationManage } from 'app_b/scene/manage/preformed_animation_manage';
import { PauseSingle } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { SoundResMgr } from 'zu_utils/res/sound';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

const SOUNDS: Record<string, string> = {
    have_class: MUSICPATH.GO_CLASS,
    dinner_time: MUSICPATH.GO_CLASS,
    leave_school: MUSICPATH.LEAVE_SCHOOL,
    enter_school: MUSICPATH.GO_SCHOOL_AUDIO,
};

const guide = () => reach('app_c/newbie/client/dialogues_sys/dialogues_util');

const SECOND_STUDENT = 'school01$p_mod_student022';
const LIBRARY_TALKS = 4;

/** Dialogues that characters request, by id. Requests are ignored while the guide is busy. */
const DIALOGUES: Record<number, () => void> = {
    11: () => guide()?.startDialog(TidGroup.BuildClass2),
    22() {
        setTimeout(() => {
            guide()?.showStuTip(SECOND_STUDENT, 'zhuoyi');
            guide()?.showStuMood(SECOND_STUDENT);
        }, 230);
        guide()?.exts.goBuildFacilities4();
    },
    111: () => guide()?.startDialog(TidGroup.library7, LIBRARY_TALKS),
};

const MODULE = 'app_b/ecs/system/school_show_sys';

/** Shows the events of the school day, with sounds and animations. */
export class SchoolShowSys {
    /** Plays the animations and sounds of a new state. The first term has none, because of the guide. */
    @listenModify(GlobalSchoolState)
    @read(GlobalSchoolState, TimelineC, [Entity, ModelObjC])
    updateMusic(
        _event: ModifyEvent,
        [{ data: school }, { data: timeline }, models]: [
            Single<GlobalSchoolState>,
            Single<TimelineC>,
            Multi<ModelObjC>,
        ],
    ) {
        const { ter, day } = timeline.schoolTimeInfo;
        const state = school.get();
        if (ter === 1 || !state) return;
        AnimationManage.accordingSchoolStatePlayPreAnim(state, models);
        if (SOUNDS[state]) SoundResMgr.play(SOUNDS[state], 1);
        // The clock of a skipped night would cover the banner.
        if (state === 'enter_school') {
            EffectSceneModelManage.clearClock(() => open('app_c-term_tips-term_tips', { ter, day }));
        }
    }

    /** Logs the time for debugging. Players see it on the main screen. */
    @listenModify(TimelineC)
    @read(TimelineC)
    updateMsg(_event: ModifyEvent, [{ data: timeline }]: [Single<TimelineC>]) {
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('学校时间', { ...timeline.schoolTimeInfo });
    }

    /** Logs truancies for debugging. Players see them as bubbles. */
    @listenModify(MsgCmdC)
    @read(MsgCmdC)
    showMsg(_event: ModifyEvent, [{ data: message }]: [Single<MsgCmdC>]) {
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('学校消息', message.getmsg());
    }

    @listenModify(TrrigleDialog)
    @read(TrrigleDialog)
    poupDialog(_event: ModifyEvent, [{ data: dialogue }]: [Single<TrrigleDialog>]) {
        if (!guide()?.isBusy()) DIALOGUES[dialogue.dialogId ?? 0]?.();
    }

    @listenModify(MarketMoneyC)
    @read(MarketMoneyC)
    showMarketMoney({ field }: ModifyEvent, [{ data: market }]: [Single<MarketMoneyC>]) {
        if (field === 'show' && market.show) ParticleModelManage.goldFloat();
    }

    @listenModify(LightAnimationCmdC)
    @read(LightAnimationCmdC, PauseSingle)
    lightAnimation(
        _event: ModifyEvent,
        [{ data: light }, { data: pace }]: [Single<LightAnimationCmdC>, Single<PauseSingle>],
    ) {
        // Follows the speed of the clock. Otherwise, it would still be dark for a while after a skipped night.
        AnimationManage.playAllLightAnimation(light.findLight(), light.time / pace.speedRate);
    }
}
