import { getMap } from 'app_a/util/cfg_map';
import { byused_direction_matching } from 'app_b/cfg/preformed_matching/preformed_matching.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { ByUsedC, LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import {
    BehaviorState,
    NpcAchievementC,
    NpcAttrC,
    NpcDirectionC,
    NpcDormancyStateC,
    NpcEventC,
    NpcFreeDataC,
    NpcIdxC,
    NpcInteractC,
    NpcMoodC,
    NpcPositionUpdateCmdC,
    NpcTypeC,
} from 'app_b/ecs/component/npc_fun_c';
import {
    NpcStoreAchievementC,
    NpcStoreAttrC,
    NpcStoreBehaviorDataC,
    NpcStoreFreeDataC,
    NpcStoreMoodC,
    NpcStoreSpecialStateC,
} from 'app_b/ecs/component/npc_store_c';
import { UseDirectionC } from 'app_b/ecs/component/scene_fun_c';
import { BehaviorUseTime } from 'app_b/ecs/component/school_fun_c';
import { MatchingManage } from 'app_b/scene/manage/preformed_rule_manage';
import { addbyUsedC, addLineupC } from 'app_b/utils/ext_tool';
import { npcAddAttr, npcAddBehaviorC, npcAddFreeData } from 'app_b/utils/npc_fun_tool';
import { createShcoolEntityAttr, type SchoolEntityRecord } from 'app_b/utils/school_scene_tool';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { AreaEventC } from 'zu_common/scene/component/common';
import {
    GridC,
    ListenGrid,
    LocIndexC,
    PreferbEntytyCreateCmd,
    PreferbEntytyIndex,
} from 'zu_common/scene/component/scene_c';
import { MoveCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { AddCmd } from 'zu_common/scene/single/global';
import { AddSys } from 'zu_common/scene/system/add_sys';
import { Entity, listenModify, type ModifyEvent, read, type Single, type World, write } from 'zu_utils/util/ecs';

const FULL_MOOD = 100;

/** Creates entities for everything in the school that has attributes: furniture, places and characters. */
export class SchoolAddSys extends AddSys {
    declare private directionRules: [RegExp, readonly number[]][];

    override setup(world: World) {
        super.setup(world);
        const rows = [...(getMap(byused_direction_matching)?.values() ?? [])];
        this.directionRules = rows.map(({ regexp, direction }) => [new RegExp(regexp), direction]);
    }

    @listenModify(PreferbEntytyCreateCmd)
    @read(PreferbEntytyCreateCmd)
    @write(AddCmd, UseDirectionC)
    listenCreateCmd(
        { field }: ModifyEvent,
        [{ data: created }]: [Single<PreferbEntytyCreateCmd>],
        [{ data: add }, { data: directions }]: [Single<AddCmd>, Single<UseDirectionC>],
    ) {
        if (field === 'use') this.noteDirection(created.use?.uname ?? '', directions);
        else if (created.pre?.node?.attrs.size) add.value = [createShcoolEntityAttr(created.pre)];
    }

    private noteDirection(uname: string, directions: UseDirectionC) {
        const rule = this.directionRules.find(([name]) => name.test(uname));
        if (rule) directions.add(uname, rule[1]);
    }

    override init_entity(world: World, eid: number, record: SchoolEntityRecord) {
        const { uname, locIndex, grid, att } = record;
        world.single(PreferbEntytyIndex).addEntry(eid, uname);
        super.init_entity(world, eid, record);
        if (locIndex) world.fetchData(Entity, LocIndexC).insert(eid, new LocIndexC(locIndex));
        if (grid) world.fetchData(Entity, GridC).insert(eid, new GridC(grid));
        if (att.get('listen') && locIndex) {
            world.single(ListenGrid).addListen(eid, locIndex);
            world.fetchData(Entity, AreaEventC).insert(eid, AreaEventC.create());
        }
        const type = Number.parseInt(att.get('npcType') ?? '', 10);
        if (type) makeCharacter(world, eid, type, uname);
        else makePlace(world, eid, record);
    }

    /** Does nothing: `makeCharacter` has added the behaviour. */
    override init_entity_behavior() {}
}

/** Adds the components of a character, with the saved values if there are any. */
function makeCharacter(world: World, eid: number, type: number, uname: string) {
    const creation = world.single(NpcCreateCmdC);
    npcAddFreeData(
        eid,
        type,
        world.fetchData(Entity, NpcFreeDataC),
        creation,
        world.single(NpcStoreFreeDataC),
        world.single(NpcStoreBehaviorDataC),
        world.single(NpcStoreSpecialStateC),
    );
    npcAddBehaviorC(eid, type, world.fetchData(Entity, BehaviorState), world.fetchData(Entity, BehaviorC));
    world.fetchData(Entity, NpcTypeC).insert(eid, new NpcTypeC(type));
    world.fetchData(Entity, MoveCmdC).insert(eid, new MoveCmdC());
    world.fetchData(Entity, NpcInteractC).insert(eid, new NpcInteractC());
    world.fetchData(Entity, NpcIdxC).insert(eid, new NpcIdxC(creation.createNpcInitInfo.idx ?? 0));
    world.fetchData(Entity, NpcEventC).insert(eid, new NpcEventC());
    world.fetchData(Entity, NpcDirectionC).insert(eid, new NpcDirectionC());
    world.fetchData(Entity, NpcPositionUpdateCmdC).insert(eid, new NpcPositionUpdateCmdC());
    ABILITIES[type]?.(world, eid, uname);
}

/** Adds the components that only some types of characters have. */
const ABILITIES: Record<number, (world: World, eid: number, uname: string) => void> = {
    [NpcType.stu](world, eid, uname) {
        // Also resets a saved mood of 0.
        const mood = world.single(NpcStoreMoodC).get(uname) || FULL_MOOD;
        world.fetchData(Entity, NpcMoodC).insert(eid, new NpcMoodC(mood));
        const achievement = new NpcAchievementC();
        const points = world.single(NpcStoreAchievementC).get(uname);
        if (points) achievement.setAllInfo(points);
        world.fetchData(Entity, NpcAchievementC).insert(eid, achievement);
    },
    [NpcType.tea](world, eid, uname) {
        const creation = world.single(NpcCreateCmdC);
        const attributes = world.fetchData(Entity, NpcAttrC);
        const cfgId = world.fetchData(Entity, NpcFreeDataC).get(eid)?.getFreeData('cfgId');
        creation.createNpcInitInfo.cfgId ??= Number.parseInt(cfgId ?? '', 10);
        const saved = world.single(NpcStoreAttrC).get(uname);
        if (!saved) return npcAddAttr(eid, attributes, creation);
        const component = new NpcAttrC();
        component.setAllAttrInfo(saved);
        attributes.insert(eid, component);
    },
    [NpcType.che](world, eid) {
        world.fetchData(Entity, NpcDormancyStateC).insert(eid, new NpcDormancyStateC());
    },
};

/** Makes the entity a queue or a facility, by the first rule that matches its name. */
function makePlace(world: World, eid: number, { uname, locIndex = 0, direction = [0, 0, 0] }: SchoolEntityRecord) {
    const found = [...MatchingManage.lineupByusedListen].find(([name]) => name.test(uname));
    if (!found) return;
    const [, rule] = found;
    const typeId = rule.typeId || uname.slice(0, uname.lastIndexOf('$'));
    if ('capacity' in rule) {
        const { capacity, listenType, hasPoint } = rule;
        addLineupC(eid, typeId, capacity, listenType, [world.fetchData(Entity, LineUpC)], hasPoint, rule.uname);
    } else {
        const duration = world.single(BehaviorUseTime).getTime(rule.usedName);
        addbyUsedC(eid, typeId, duration, [locIndex], direction, world.fetchData(Entity, ByUsedC));
    }
}
