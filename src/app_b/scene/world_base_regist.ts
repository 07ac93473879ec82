import { save_con } from 'app_a/cmd/data_con';
import { InitbehaviorListenList, WAKING_KEYS } from 'app_b/constant/behavior_con';
import { registerPersistedStores } from 'app_b/ecs/component/persisted';
import { RandomC } from 'app_b/scene/component/school_c';
import { addGlobalBtLib } from 'app_b/utils/ext_tool';
import { BehaviorTree } from 'zu_common/scene/component/behavior';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { BehaviorLib, FrameTime } from 'zu_common/scene/single/global';
import { BehaviorSys } from 'zu_common/scene/system/behavior_sys';
import { initPosition } from 'zu_common/scene/util/common_util';
import { appendSystems, init, initBehavior } from 'zu_common/scene/util/init_util';
import { loadModule } from 'zu_common/scene/util/load_module';
import { Calc } from 'zu_common/util/calc';
import { now } from 'zu_utils/lang/time';
import { type Class, type Component, Entity, type World } from 'zu_utils/util/ecs';
import {
    characterComponents,
    commandSingles,
    functionalSingles,
    liveSteps,
    liveSystems,
    ruleSteps,
    ruleSystems,
    type SystemPlace,
    sceneComponents,
    sceneSingles,
    stateSingles,
} from './world_content';

type SystemClass = new () => object;

/** Name of the dispatcher for the systems that run in each frame. */
const MAIN = '';

function registerComponents(kinds: Record<string, Class<Component>>) {
    for (const [key, Kind] of Object.entries(kinds)) WorldBase.world.registerComponent(Entity, Kind, key);
}

function registerSingles(kinds: Record<string, new () => object>) {
    for (const [key, Kind] of Object.entries(kinds)) WorldBase.world.registerSingle(new Kind(), key);
}

async function findSystem(place: SystemPlace): Promise<SystemClass> {
    const [name, module] = place.split('@');
    const System = (await loadModule(module))[name];
    if (!System) throw new Error(`${module} has no ${name}`);
    return System as SystemClass;
}

/**
 * Registers systems. Fails if any is missing, because a school without one of its rules would be saved in a wrong
 * state.
 */
async function registerSystems(places: Record<string, SystemPlace>, steps: string[]) {
    const { world } = WorldBase;
    const found = await Promise.all(Object.values(places).map(findSystem));
    for (const [i, key] of Object.keys(places).entries()) world.registerSystem(key, new found[i]());
    appendSystems(world, MAIN, ...steps.filter((key) => key in places));
}

/** Fills the school's world. The `register` methods must be called in the order of their declarations. */
export const WorldBase = {
    world: undefined as unknown as World,
    /** Duration of a frame, in simulated milliseconds. */
    frameInterval: 0,

    initWorld(dispatcherName = MAIN) {
        const world = init(dispatcherName);
        WorldBase.world = world;
        save_con.world = world;
        return world;
    },

    /** Creates a world in which entities have positions and can move. */
    init(dispatcherName = MAIN) {
        const world = WorldBase.initWorld(dispatcherName);
        initPosition(world, false, true, dispatcherName);
        SceneUtil.init(world);
        return world;
    },

    prepareBeforeData() {
        WorldBase.frameInterval = WorldBase.world.single(FrameTime).frameInterval;
    },

    /** Seeds the random generators of the school. */
    seedDice(seed: number) {
        const { world } = WorldBase;
        const dice = world.single(RandomC);
        dice.seed(seed, world.single(FrameTime));
        world.single(Calc).rand = dice.life;
    },

    /** Creates a world with the school's stores and rules. Neither reads the save nor registers the live systems. */
    async start(): Promise<World> {
        const world = WorldBase.init();
        WorldBase.prepareBeforeData();
        WorldBase.registerDataStoreC();
        WorldBase.registerFunctionalityC();
        WorldBase.registerRecordCmdC();
        WorldBase.registerSceneC();
        await WorldBase.registerProjectG();
        WorldBase.seedDice(now());
        return world;
    },

    registerDataStoreC() {
        registerComponents(characterComponents);
        registerPersistedStores(WorldBase.world);
    },

    // The snapshot is read at this point, before the school's systems listen.

    registerFunctionalityC() {
        registerSingles(functionalSingles);
    },

    registerRecordCmdC() {
        registerSingles(commandSingles);
    },

    registerSceneC() {
        registerComponents(sceneComponents);
        registerSingles(sceneSingles);
    },

    async registerProjectG() {
        const { world } = WorldBase;
        registerSingles(stateSingles);
        initBehavior(world, new BehaviorSys([...InitbehaviorListenList], BehaviorTree, WAKING_KEYS));
        await addGlobalBtLib(world.single(BehaviorLib));
        await WorldBase.registerLogicSys();
    },

    registerLogicSys: () => registerSystems(ruleSystems, ruleSteps),

    /** Registers the live systems. Must be called after the replay. */
    registerLiveSys(hasScreen: boolean) {
        const places = Object.entries(liveSystems).flatMap(([key, place]) => {
            if (typeof place === 'string') return [[key, place]];
            return hasScreen ? [[key, place.screen]] : [];
        });
        return registerSystems(Object.fromEntries(places), liveSteps);
    },
};
