import { closeWidgetAnim } from 'app_a/util/public.wcss';
import { fetchStep, preloadRest } from 'app_a/util/setup/preload';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { close, popNew } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { ZUSYS } from 'zu_sys/index';
import { startProgress } from 'zu_sys/load/start_progress';
import { abortStalledRequests } from 'zu_sys/net/http';
import { notifyOnline, retry } from 'zu_sys/net/retry';
import { setForegroundTimeout } from 'zu_sys/setup/background';
import { restartOrRetry } from 'zu_sys/setup/restart';
import { randomInt } from 'zu_utils/math/math';
import { reportFailure } from 'zu_utils/util/failure';

const MODULE = 'app_a/widget/loading/client/loading';
const NAME = 'app_a-widget-loading-client-loading';

/** Images of the loading screen. */
export const START_IMAGES = ['psd/loading.png', 'psd/scenery.jpg'];
/** Images of the school's first screens, loaded while the loading screen is open. */
const SCHOOL_IMAGES = ['psd/first.png', 'psd/secretary.png'];

const HINT_INTERVAL_MS = 3000;
const STEP_INTERVAL_MS = 16;
/** Delay before the remaining files are loaded: the first screen and dialogue of the school have priority. */
const PRELOAD_DELAY_MS = 2000;
/** Percent by which the bar grows every `STEP_INTERVAL_MS` once the school is ready. */
const STEP = 10;

const hints = [
    '正在加载机智的学生们…',
    '班主任正在准备上班…',
    '财务人员正在准备出场…',
    '学校墙壁正在粉刷…',
    '警卫人员马上列队等待校长驾临…',
    '草坪正在除草，马上准备就绪…',
    '每个教室都需要班主任才可以开课！',
    '学生需要财务人员才能报名！',
    '上课睡觉影响学生的成绩…',
];

interface Props {
    /** Progress in percent. */
    progressed: number;
    txt: string;
    logo: string;
    /** Error message, shown with a button to try again. */
    failure?: string;
    onAgain?: () => void;
}

type Done = () => void;
type Timer = ReturnType<typeof setInterval>;

export const forelet = new Forelet();

/** The open loading screen. */
let current: Loading | undefined;

/** Loading screen, shown until the school is open. */
export class Loading extends WidgetWithDefaults<Props> {
    private hintTimer?: Timer;
    private stepTimer?: Timer;
    private unsubscribe?: () => void;
    /** Whether progress of the download removes the error message. */
    private isWaiting = false;

    override create() {
        super.create();
        current = this;
        const logo = ZUSYS.Env.get('platform_type') === 'minigame' ? 'logo_minigame' : 'logo';
        this.setProps({ progressed: -5, logo });
        this.randomText();
    }

    override firstPaint() {
        super.firstPaint();
        this.unsubscribe = startProgress.subscribe((share) => this.updateProgress(share));
        for (const path of SCHOOL_IMAGES) {
            this.vdocument.createGUITexture(path).catch((error) => reportFailure(MODULE, error));
        }
        this.hintTimer = setInterval(() => {
            this.randomText();
            this.paint();
        }, HINT_INTERVAL_MS);
    }

    randomText() {
        this.setProps({ txt: hints[randomInt(0, hints.length - 1)] });
    }

    updateProgress(fraction: number) {
        const progressed = Math.min(Math.round(fraction * 100), 100);
        if (Number.isNaN(progressed)) return;
        this.setProps({ progressed });
        // Progress shows that the missing files are arriving, so the message about them is removed.
        if (this.isWaiting) this.clearFailure();
        else this.paint();
    }

    /** Shows an error message until the player tries again, or with `isWaiting` until the download progresses. */
    fail(failure: string, onAgain: Done, isWaiting = false) {
        this.isWaiting = isWaiting;
        this.setProps({ failure, onAgain });
        this.paint();
    }

    again() {
        const { onAgain } = this.props;
        this.clearFailure();
        onAgain?.();
    }

    clearFailure() {
        this.setProps({ failure: undefined, onAgain: undefined });
        this.paint();
    }

    loadSuccess(done: Done) {
        clearInterval(this.stepTimer);
        this.stepTimer = setInterval(() => {
            if (this.props.progressed >= 100) this.closePage(done);
            else {
                this.setProps({ progressed: Math.min(this.props.progressed + STEP, 100) });
                this.paint();
            }
        }, STEP_INTERVAL_MS);
    }

    closePage(done: Done) {
        this.clear();
        closeWidgetAnim(findNodeByAttr(this.tree, 'id', 'content'), () => {
            current = undefined;
            close(this);
            done();
            setTimeout(preloadRest, PRELOAD_DELAY_MS);
        });
    }

    clear() {
        this.unsubscribe?.();
        clearInterval(this.hintTimer);
        clearInterval(this.stepTimer);
    }

    override destroy() {
        this.clear();
        if (current === this) current = undefined;
        return super.destroy();
    }
}

/** Fills the bar of the open loading screen and closes it, then calls `done`. */
export function closeLoading(done: Done) {
    current?.loadSuccess(done);
}

/** Shows an error message on the open loading screen. */
export function failLoading(failure: string, onAgain: Done) {
    current?.fail(failure, onAgain);
}

/** Time without progress after which the loading screen offers to try again. */
const STALL_TIMEOUT_MS = 10_000;

/** Retries loading what the school needs to open, until it succeeds. The loading screen shows why it waits. */
export async function loadWithRetries<T>(load: () => Promise<T>): Promise<T> {
    let stopTimer = () => {};
    const restartTimer = () => {
        stopTimer();
        stopTimer = setForegroundTimeout(showStalled, STALL_TIMEOUT_MS);
    };
    const retryNow = () => {
        restartTimer();
        abortStalledRequests();
        notifyOnline();
    };
    const showStalled = () => current?.fail('有些东西没有送到学校，请检查网络。', () => restartOrRetry(retryNow), true);
    const unsubscribe = startProgress.subscribe(restartTimer);
    const attempt = () =>
        load().catch((error) => {
            showStalled();
            throw error;
        });
    const result = await retry(attempt, () => true);
    unsubscribe();
    stopTimer();
    current?.clearFailure();
    return result;
}

/** Opens the loading screen and loads the files of the school. */
export class DownloadManager {
    private static count = 1;

    /** Loads the files once per start of the game; further calls do nothing. */
    static download(list: string[], done: Done) {
        if (DownloadManager.count > 1) return;
        DownloadManager.count++;
        popNew(NAME);
        DownloadManager.load(list, done);
    }

    private static async load(list: string[], done: Done) {
        await loadWithRetries(() => fetchStep('school', list));
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('文件下载结束,开始加载场景');
        done();
    }
}
