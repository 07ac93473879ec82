import { SchoolScene } from 'app_b/constant/scene_data';
import { ZUSYS } from 'zu_sys/index';
import { RES_AUDIO } from 'zu_utils/res/kinds';
import { ResTab } from 'zu_utils/res/res_mgr';
import { BGMusic, SoundResMgr } from 'zu_utils/res/sound';
import { reportFailure } from 'zu_utils/util/failure';

const MODULE = 'app_b/scene/manage/music_manage';

const file = (name: string) => `app_a/music/music/${name}.mp3`;

export const MUSICPATH = {
    BUBBLE: file('bubble'),
    BUILD: file('build'),
    BUTTON: file('button'),
    CHEER: file('cheer'),
    FIGHTING: file('fighting'),
    GO_SCHOOL: file('goschool'),
    GO_CLASS: file('goclass'),
    GO_SCHOOL_AUDIO: file('goschoolaudio'),
    INCOMETIPS: file('incometips'),
    LEAVE_SCHOOL: file('leaveschool'),
    MONEY: file('money'),
    NIGHT: file('night'),
    SKILL: file('skill'),
    UPGRADE: file('upgrade'),
    WARNING: file('warning'),
    WHISTLE: file('whistle'),
} as const;

const SERVER = 's';
const resTab = new ResTab();

type Sound = Awaited<ReturnType<typeof load>>;
const load = async () => (await resTab.load(RES_AUDIO, MUSICPATH.BUILD)).link;
let pendingBuildSound: Promise<Sound | undefined> | undefined;
let isBuilding = false;

const buildSound = () => {
    pendingBuildSound ??= load().catch((error) => {
        reportFailure(MODULE, error);
        pendingBuildSound = undefined;
        return undefined;
    });
    return pendingBuildSound;
};

export const MusicManage = {
    resTab,

    init() {
        MusicManage.playMusic(MUSICPATH.GO_SCHOOL);
        void buildSound();
        // Keeps the sounds of taps in memory, so that they play without delay.
        for (const path of [MUSICPATH.BUTTON, MUSICPATH.MONEY]) {
            resTab.load(RES_AUDIO, path).catch((error) => reportFailure(MODULE, error));
        }
    },

    /** Plays the sound of building in a loop until `stopBuildSound`. */
    async showBuildSound() {
        isBuilding = true;
        const sound = await buildSound();
        if (isBuilding) sound?.playAsBGM(1, true);
    },

    async stopBuildSound() {
        isBuilding = false;
        (await pendingBuildSound)?.stopAsBGM();
    },

    /** Plays a sound, unless the school runs without a screen. */
    playSound(path: string) {
        if (SchoolScene.sceneStruct) void SoundResMgr.play(path, 1);
    },

    playMusic(path: string) {
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('playMusic', path);
        BGMusic.server = SERVER;
        BGMusic.play(path, 1, true);
    },

    stopMusic: () => BGMusic.stop(),
};

export const { playSound } = MusicManage;
