import { ActionState } from 'app_b/fight/component/skill_con';
import { BuffModel } from 'app_b/fight/xls/buff/buff.struct';
import { fight_test } from 'app_b/fight/xls/fight_base/fight_base.struct';
import { SkillModel } from 'app_b/fight/xls/skill/skill.struct';
import { counted, rows } from './rows';

/** Fighters of the pillow fight: camp 1 lives in the dormitory, camp 2 in the snow. */
const fighters = rows(
    fight_test,
    counted([
        { name: '枕头团长', camp: 1, troops: 25, attack: 110, defense: 100, skills: [1, 2] },
        { name: '起床铃', camp: 1, troops: 21, attack: 90, defense: 90, skills: [3, 9] },
        { name: '被子怪', camp: 1, troops: 30, attack: 80, defense: 100, skills: [4, 8] },
        { name: '雪人队长', camp: 2, troops: 24, attack: 100, defense: 110, skills: [5, 8] },
        { name: '企鹅快递员', camp: 2, troops: 22, attack: 110, defense: 90, skills: [6, 7] },
        { name: '冰棍诗人', camp: 2, troops: 26, attack: 80, defense: 100, skills: [10, 2] },
    ]),
);

const noBuffs: number[] = [];
const { fight_creat, select_before, damage_after, be_damage_after } = ActionState;

const skills = rows(
    SkillModel,
    [
        {
            id: 1,
            name: '羽毛满天飞',
            skillCastPriority: select_before,
            releaseRate: 50,
            targetType: 'enemyN',
            targetTypeArgs: 2,
            castBuffID: [1],
            beHitBuffID: [2],
        },
        {
            id: 2,
            name: '缩进被窝',
            skillCastPriority: select_before,
            releaseRate: 40,
            targetType: 'self',
            beCastBuffID: [5],
        },
        { id: 3, name: '起床啦', skillCastPriority: fight_creat, targetType: 'ownSideAll', beHitBuffID: [3] },
        {
            id: 4,
            name: '冰脚丫',
            skillCastPriority: damage_after,
            releaseRate: 60,
            targetType: 'enemy1',
            castConditionMax: 2,
            beHitBuffID: [4],
        },
        {
            id: 5,
            name: '雪球连发',
            skillCastPriority: select_before,
            releaseRate: 50,
            targetType: 'self',
            castConditionMax: 2,
            castBuffID: [7],
        },
        { id: 6, name: '助跑滑行', skillCastPriority: select_before, releaseRate: 40, hitBuffID: [6] },
        {
            id: 7,
            name: '最后一个枕头',
            skillCastPriority: select_before,
            targetType: 'enemyMinHp',
            castConditionMax: 1,
            takeCondition_1: 'hp_less',
            takeCondition_value_1: 0.3,
            beHitBuffID: [8, 9],
        },
        {
            id: 8,
            name: '越打越精神',
            skillCastPriority: be_damage_after,
            targetType: 'self',
            takeCondition_1: 'hp_lost',
            takeCondition_value_1: -0.3,
            castBuffID: [10],
        },
        { id: 9, name: '写作业', skillCastPriority: fight_creat, targetType: 'friend1', beCastBuffID: [11] },
        {
            id: 10,
            name: '冷笑话',
            skillCastPriority: select_before,
            releaseRate: 50,
            targetType: 'enemyMaxHp',
            beHitBuffID: [12],
        },
    ],
    {
        releaseRate: 0,
        castBuffID: noBuffs,
        beCastBuffID: noBuffs,
        hitBuffID: noBuffs,
        beHitBuffID: noBuffs,
        skillWay: '',
        skillType: '',
        skillGroup: 0,
        targetType: '',
        targetTypeArgs: 0,
        castConditionMax: 0,
        takeCondition_1: '',
        takeCondition_value_1: 0,
    },
);

/** Changes an attribute until the buff ends. */
const attribute = (name: string, amount: number) => ({
    upEffectFunc: 'basic_attribute_gain',
    upEffectType: name,
    upEffectArgs: amount,
    downEffectFunc: 'basic_attribute_gain',
    downEffectType: name,
    downEffectArgs: -amount,
});

/** Ends the buff when its holder's turn begins for the `count`th time. */
const turns = (count: number) => ({ fireType: 'round', cooldown: count, fireMaxTimes: 0 });

const buffs = rows(
    BuffModel,
    [
        { id: 1, name: '深吸一口气', ...attribute('attack', 30) },
        { id: 2, name: '羽毛', upEffectFunc: 'hurt', upEffectArgs: -0.5 },
        { id: 3, name: '精神抖擞', ...turns(3), ...attribute('attack', 25) },
        {
            id: 4,
            name: '冻得发抖',
            fireType: 'round',
            cooldown: 1,
            fireMaxTimes: 2,
            fireEffectFunc: 'hurt',
            fireEffectArgs: -0.6,
        },
        {
            id: 5,
            name: '棉被',
            fireType: 'beCalcDamage',
            liveTime: 2,
            fireEffectFunc: 'finally_bedamage',
            fireEffectArgs: -0.4,
        },
        {
            id: 6,
            name: '冲劲',
            fireType: 'calcDamage',
            liveTime: 1,
            fireEffectFunc: 'temporary_damage',
            fireEffectArgs: 0.5,
        },
        { id: 7, name: '人人有份', ...turns(1), upEffectFunc: 'attack_all', downEffectFunc: 'attack_all_down' },
        { id: 8, name: '呼呼大睡', upEffectFunc: 'kill' },
        { id: 9, name: '枕头', upEffectFunc: 'hurt' },
        {
            id: 10,
            name: '不服气',
            fireType: 'calcDamage',
            liveTime: 2,
            fireMaxTimes: 1,
            fireEffectFunc: 'finally_damage',
            fireEffectArgs: 0.5,
        },
        { id: 11, name: '作业本', upEffectFunc: 'not_combat_skill' },
        { id: 12, name: '冷得缩脖子', ...turns(2), ...attribute('defense', -40) },
    ],
    {
        type_group: '',
        immunity: 0,
        is_cover: '',
        coverGroup: 0,
        fireType: '',
        cooldown: 0,
        liveTime: 0,
        fireMaxTimes: -1,
        upEffectFunc: '',
        upEffectType: '',
        upEffectArgs: 0,
        downEffectFunc: '',
        downEffectType: '',
        downEffectArgs: 0,
        fireEffectFunc: '',
        fireEffectType: '',
        fireEffectArgs: 0,
    },
);

export const fightTables = [fighters, skills, buffs];
