import { showNotice } from '../render/notice';
import { Depend, type FileDependInfo } from '../util/depend';
import { Env } from '../util/env';
import { beginAnew } from './again';
import { finish } from './leave';

/** The servers' answer when a file isn't any more what its sign says. */
export const CONFLICT = 409;

/** Pages of those who work on the game hear of new files by themselves, a moment after they are there. */
const newsTime = 3000;

let isTold = false;
let isWarned = false;

const offer = () =>
    Env.get('platform_type') === 'windows'
        ? showNotice('游戏更新了', '学校已经保存好。请关掉游戏，再打开就能接着玩。')
        : showNotice('游戏更新了', '学校已经保存好，重新打开就能接着玩。', '重新打开', () => beginAnew(offer));

/** Whoever would lose the school plays on, until it can be kept. */
const warn = () => showNotice('游戏更新了', '学校还没能保存，现在关掉就会丢掉进度。请先接着玩。', '接着玩');

const tell = async () => {
    const isSafe = await finish();
    if (isTold || (isWarned && !isSafe)) return;
    isTold = isSafe;
    isWarned = true;
    if (isSafe) offer();
    else warn();
};

/** The servers have a newer game than the list of this run, and don't give out what they had. */
export const noteChange = (files: FileDependInfo[]) => {
    const isKnown = () => files.some(({ path, sign }) => Depend.getFile(path)?.sign !== sign);
    setTimeout(() => isTold || isKnown() || tell(), newsTime);
};
