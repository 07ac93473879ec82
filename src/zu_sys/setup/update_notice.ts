import { showNotice } from '../render/notice';
import { Depend, type FileDependInfo } from '../util/depend';
import { Env } from '../util/env';
import { restart } from './restart';
import { finish } from './shutdown';

/** The servers' answer when a file isn't any more what its sign says. */
export const CONFLICT = 409;

/** Pages of those who work on the game hear of new files by themselves, a moment after they are there. */
const LIVE_UPDATE_DELAY_MS = 3000;

let isOffered = false;
let isWarned = false;

const offerRestart = () =>
    Env.get('platform_type') === 'windows'
        ? showNotice('游戏更新了', '学校已经保存好。请关掉游戏，再打开就能接着玩。')
        : showNotice('游戏更新了', '学校已经保存好，重新打开就能接着玩。', '重新打开', () => restart(offerRestart));

/** Whoever would lose the school plays on, until it can be kept. */
const warn = () => showNotice('游戏更新了', '学校还没能保存，现在关掉就会丢掉进度。请先接着玩。', '接着玩');

const showNoticeOnce = async () => {
    const isSafe = await finish();
    if (isOffered || (isWarned && !isSafe)) return;
    isOffered = isSafe;
    isWarned = true;
    if (isSafe) offerRestart();
    else warn();
};

/** The servers have a newer game than the list of this run, and don't give out what they had. */
export const reportOutdatedFiles = (files: FileDependInfo[]) => {
    const isKnown = () => files.some(({ path, sign }) => Depend.getFile(path)?.sign !== sign);
    setTimeout(() => isOffered || isKnown() || showNoticeOnce(), LIVE_UPDATE_DELAY_MS);
};
