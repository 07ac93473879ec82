import { ErrorMessageCfg } from 'app_a/cfg/errMsgs/error_message.struct';
import { loading_talk } from 'app_a/cfg/loading_talk/loading_talk.struct';
import { prop } from 'app_c/cfg/prop/prop.struct';
import { UnlockConditionCfg } from 'app_c/cfg/unlockConditions/unlock_conditions.struct';
import { counted, rows } from './rows';

const talk = rows(
    loading_talk,
    counted(
        [
            '正在加载机智的学生们…',
            '班主任正在准备上班…',
            '财务人员正在准备出场…',
            '学校墙壁正在粉刷…',
            '警卫人员马上列队等待校长驾临…',
            '草坪正在除草，马上准备就绪…',
        ].map((content) => ({ content })),
    ),
);

const errors: [code: number, message: string][] = [
    [101, '金币不足'],
    [103, '货币种类错误'],
    [301, '装饰不存在'],
    [302, '装饰已经解锁'],
    [303, '装饰未解锁'],
    [304, '区域房间已经解锁'],
    [401, 'npc不存在'],
    [501, '收入不存在'],
    [601, '任务不存在'],
    [602, '任务条件不满足'],
];

const messages = rows(ErrorMessageCfg, counted(errors.map(([errorCode, message]) => ({ errorCode, message }))));

const conditions = rows(UnlockConditionCfg, [{ id: 1, conditionType: 'gold', desc: '金币' }]);
const props = rows(prop, [{ id: 1, des: '金币', photo: 'tb_money' }]);

export const baseTables = [talk, messages, conditions, props];
