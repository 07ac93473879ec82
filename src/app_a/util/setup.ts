import { AdManage } from 'app_a/ad/ad';
import { ErrorMessageCfg } from 'app_a/cfg/errMsgs/error_message.struct';
import { AdaptationManage } from 'app_a/root/adaptation';
import { getMap } from 'app_a/util/cfg_map';
import { DownloadManager, START_IMAGES } from 'app_a/widget/loading/client/loading';
import { NET_STATUS } from 'zu_common/gateway/constant';
import { setErrorMsg } from 'zu_common/gateway/mqtt_mgr/client_result';
import { netEventBus } from 'zu_common/gateway/net_status';
import { get, write } from 'zu_common/store/local_store';
import { initStore } from 'zu_common/store/store';
import { getRoot } from 'zu_gui/main';
import { waitForImages } from 'zu_gui/res/res_mgr';
import { ZUSYS } from 'zu_sys/index';
import { removeLogo } from 'zu_sys/render/logo';
import { reportFailure } from 'zu_utils/util/failure';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { set } from 'zu_utils/util/task_mgr';
import {
    showSignInFailure,
    warnProgressNotSaved,
    watchConnection,
    watchFirstConnection,
} from './setup/connection_notices';
import { initialFonts, loadInitialFonts } from './setup/fonts';
import { fetchStep, initialAssets } from './setup/preload';
import { connect, enter, type Identity, reconnectNow, renewUnknownAccount, signIn } from './setup/session';
import { clearFrame, openStage } from './setup/stage';

const MODULE = 'app_a/util/setup';

/** Returns a function that runs a step once. When the start is retried, only failed steps run again. */
function once(step: () => Promise<void>) {
    let work: Promise<void> | undefined;
    return () => {
        work ??= step().catch((error) => {
            work = undefined;
            throw error;
        });
        return work;
    };
}

/** Time after which the start image is removed, even if images of the loading screen are missing. */
const IMAGE_TIMEOUT_MS = 2000;

/** Called when the game shows its first screen. `init` resolves only then. */
let firstScreenShown: () => void;
const whenFirstScreenShown = new Promise<void>((done) => {
    firstScreenShown = done;
});

let open: () => void;
/** Resolves when the stage is open, whichever attempt has opened it. */
const opened = new Promise<void>((done) => {
    open = done;
});
const stage = once(() => beginStage().then(open));

const signInAndConnect = once(async () => {
    const endWatch = watchFirstConnection();
    const identity = await initStore()
        .then(signIn)
        .catch((error) => {
            endWatch();
            throw error;
        });
    netEventBus.add(NET_STATUS.AUTH, () => opened.then(() => authenticated(identity)));
    renewUnknownAccount(identity, (error) => {
        reportFailure(MODULE, error);
        // A game that is already running continues without the server.
        if (!isSignedIn) showSignInFailure(reconnectNow);
    });
    await connect();
});

/**
 * Opens the root of all screens, signs the player in and connects to the game server. The school is opened after the
 * sign-in.
 */
export async function init() {
    prepare();
    await Promise.all([stage(), signInAndConnect(), whenFirstScreenShown]);
}

const LOCAL_ID = '$local_uid';

/** Like `init`, but without account or server: players are identified by the time of their first start. */
export async function init1() {
    prepare();
    await initStore();
    let uid = await get(LOCAL_ID);
    if (!uid) {
        uid = Date.now();
        write(LOCAL_ID, uid);
    }
    ZUSYS.Native.Upload.tapdb_user(String(uid));
    await stage();
    enterSchool();
}

function prepare() {
    ZUSYS.Module.setModuleScheduler(set);
}

/** Loads the fonts and the images of the loading screen first, and the school in the background. */
async function beginStage() {
    await fetchStep('fonts', [...initialFonts(), ...START_IMAGES]).catch((error) => reportFailure(MODULE, error));
    // Ignores errors: `gameNext` loads these files again, with retries.
    fetchStep('school', initialAssets()).catch(() => {});
    await loadInitialFonts();
    openStage();
}

const load = <M>(name: string) => ZUSYS.Module.requireSync(name) as M;

let isSignedIn = false;

/** Called after each sign-in, also after a reconnect. */
async function authenticated(identity: Identity) {
    try {
        await enter(identity);
    } catch (error) {
        reportFailure(MODULE, error);
        if (!isSignedIn) showSignInFailure(reconnectNow);
        return;
    }
    if (!isSignedIn) watchConnection();
    enterSchool();
}

function enterSchool() {
    if (!isSignedIn && !ZUSYS.Store.check()) warnProgressNotSaved();
    isSignedIn = true;
    gameNext();
    removeStartPicture();
}

const nextFrame = () => new Promise<void>((done) => getGlobal().setAfter(done));

/** Removes the start image once the loading screen shows its own images, or after `IMAGE_TIMEOUT_MS`. */
async function removeStartPicture() {
    await nextFrame();
    await Promise.race([waitForImages(), new Promise((done) => setTimeout(done, IMAGE_TIMEOUT_MS))]);
    await nextFrame();
    removeLogo();
    firstScreenShown();
}

/** Loads the school and opens it, only once per run. */
export function gameNext() {
    AdManage.AdInit();
    AdaptationManage.setInfo();
    DownloadManager.download(initialAssets(), openSchool);
}

function openSchool() {
    const messages = [...(getMap(ErrorMessageCfg)?.values() ?? [])];
    setErrorMsg(new Map(messages.map(({ errorCode, message }) => [errorCode, message])));
    const { setResPath } = load<typeof import('zu_babylon/scene_base')>('zu_babylon/scene_base');
    const { SceneManager } = load<typeof import('zu_babylon/scene')>('zu_babylon/scene');
    const { TestScene } = load<typeof import('app_b/scene/school_scene')>('app_b/scene/school_scene');
    setResPath('res_3d/');
    SceneManager.init(getRoot().canvas!);
    getGlobal().setPermanent(SceneManager.renderLoop, undefined, clearFrame);
    TestScene.init();
}
