import { showNotice } from 'zu_sys/render/notice';

/** A package that takes longer to download is used at a later start. */
const UPDATE_TIMEOUT_MS = 60_000;

const updates = wx.getUpdateManager?.();

/**
 * Whether the host has downloaded a newer package. The listeners are added immediately, since the host looks for one
 * when the game starts.
 */
const isReady = new Promise<boolean>((done) => {
    if (!updates) return done(false);
    updates.onCheckForUpdate(({ hasUpdate }) => hasUpdate || done(false));
    updates.onUpdateReady(() => done(true));
    updates.onUpdateFailed(() => done(false));
});

/** Shows the player that there is a newer game, and how to get it. */
export const offerUpdate = async () => {
    wx.showLoading({ title: '正在更新游戏', mask: true });
    const canUpdate = await Promise.race([
        isReady,
        new Promise<false>((done) => setTimeout(done, UPDATE_TIMEOUT_MS, false)),
    ]);
    wx.hideLoading();
    if (canUpdate) {
        showNotice('游戏有新版本了', '学校已经保存好，更新以后就能接着玩。', '马上更新', () => updates!.applyUpdate());
        return;
    }
    const text = '学校已经保存好。请关掉游戏，过一会儿再打开就能接着玩。';
    showNotice('游戏有新版本了', text, '关闭游戏', () => wx.exitMiniProgram());
};
