import { popTip } from 'app_a/util/open';
import { BookStateFlag, WaitStateFlag } from 'app_b/constant/school_con';
import {
    AppointStateFlag,
    FacilitiesStateFlag,
    RecruitNpcStateFlag,
    TaskReceivStateFlag,
} from 'app_b/ecs/component/school_show_c';

type Tip = [text: string, icon?: string];

const NO_MONEY: Tip = ['金钱不足', 'tb_money'];

export const roomTips: Record<number, Tip> = {
    [WaitStateFlag.moneyErr]: NO_MONEY,
    [WaitStateFlag.beforeErr]: ['前置区域未解锁', 'tb_dimand'],
    [WaitStateFlag.success]: ['成功开启'],
};

export const facilityTips: Record<number, Tip> = {
    [FacilitiesStateFlag.moneyErr]: NO_MONEY,
    [FacilitiesStateFlag.diamondErr]: ['钻石不足', 'tb_dimand'],
    [FacilitiesStateFlag.isMax]: ['已经达到最大等级'],
    [FacilitiesStateFlag.condition]: ['前置区域未解锁', 'tb_dimand'],
};

export const taskTips: Record<number, Tip> = {
    [TaskReceivStateFlag.success]: ['领取成功'],
    [TaskReceivStateFlag.complete]: ['所有任务都完成啦，校长真了不起！'],
    [TaskReceivStateFlag.condition]: ['任务条件不满足'],
    [TaskReceivStateFlag.idError]: ['无效的任务id'],
};

export const staffTips: Record<number, Tip> = {
    [RecruitNpcStateFlag.success]: ['招募成功'],
    [RecruitNpcStateFlag.dismiss]: ['解雇成功'],
    [RecruitNpcStateFlag.errHaveNpc]: ['没有需要解雇的npc'],
    [RecruitNpcStateFlag.errorCondition]: ['需要解锁相应的区域'],
    [RecruitNpcStateFlag.errorCurrency]: ['金钱不足'],
    [RecruitNpcStateFlag.errorNpcType]: ['错误的npc类型'],
    [RecruitNpcStateFlag.numIsMax]: ['已经达到最大数量'],
    [RecruitNpcStateFlag.notMoney]: ['金钱不足,以强制解雇部分NPC'],
};

export const postTips: Record<number, Tip> = {
    [AppointStateFlag.on]: ['下节课才会生效任命老师'],
    [AppointStateFlag.off]: ['下任成功'],
    [AppointStateFlag.master]: ['班主任任命成功'],
    [AppointStateFlag.offMas]: ['班主任下任成功'],
    [AppointStateFlag.appointErr]: ['需要先解除已任命的老师才能继续上任'],
};

export const bookTips: Record<number, Tip> = {
    [BookStateFlag.moneyErr]: NO_MONEY,
    [BookStateFlag.nonExist]: ['书籍不存在'],
    [BookStateFlag.unlocked]: ['书籍已解锁'],
};

export function showTip(text: string, icon?: string) {
    popTip('app_a-widget-tips-tips', icon ? { text, icon } : { text });
}

/** Shows the text for a result, if it has one. */
export function showResult(tips: Record<number, Tip>, state: number) {
    if (tips[state]) showTip(...tips[state]);
}
