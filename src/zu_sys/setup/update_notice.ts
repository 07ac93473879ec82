import { showNotice } from '../render/notice';
import { Depend, type FileDependInfo } from '../util/depend';
import { Env } from '../util/env';
import { restart } from './restart';
import { finish } from './shutdown';

/** HTTP status with which the servers refuse a file whose sign is outdated. */
export const CONFLICT = 409;

/** Delay before the notice. Pages with live updates receive the new signs within this time, and then need no notice. */
const LIVE_UPDATE_DELAY_MS = 3000;

let isOffered = false;
let isWarned = false;

const offerRestart = () =>
    Env.get('platform_type') === 'windows'
        ? showNotice('游戏更新了', '学校已经保存好。请关掉游戏，再打开就能接着玩。')
        : showNotice('游戏更新了', '学校已经保存好，重新打开就能接着玩。', '重新打开', () => restart(offerRestart));

/** Asks the player to continue, because the school isn't saved yet. */
const warn = () => showNotice('游戏更新了', '学校还没能保存，现在关掉就会丢掉进度。请先接着玩。', '接着玩');

const showNoticeOnce = async () => {
    const isSafe = await finish();
    if (isOffered || (isWarned && !isSafe)) return;
    isOffered = isSafe;
    isWarned = true;
    if (isSafe) offerRestart();
    else warn();
};

/** Called when the servers refuse to send these files because they have newer ones. */
export const reportOutdatedFiles = (files: FileDependInfo[]) => {
    const isKnown = () => files.some(({ path, sign }) => Depend.getFile(path)?.sign !== sign);
    setTimeout(() => isOffered || isKnown() || showNoticeOnce(), LIVE_UPDATE_DELAY_MS);
};
