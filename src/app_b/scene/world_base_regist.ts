import { save_con } from 'app_a/cmd/data_con';
import { InitbehaviorListenList, WAKING_KEYS } from 'app_b/constant/behavior_con';
import { registerPersistedStores } from 'app_b/ecs/component/persisted';
import { addGlobalBtLib } from 'app_b/utils/ext_tool';
import { BehaviorTree } from 'zu_common/scene/component/behavior';
import { BehaviorLib } from 'zu_common/scene/single/global';
import { BehaviorSys } from 'zu_common/scene/system/behavior_sys';
import { appendSystems, init, initBehavior } from 'zu_common/scene/util/init_util';
import { loadModule } from 'zu_common/scene/util/load_module';
import { type Class, type Component, Entity, type World } from 'zu_utils/util/ecs';
import { reportFailure } from 'zu_utils/util/failure';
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

const MODULE = 'app_b/scene/world_base_regist';

type SystemClass = new () => object;

/** Systems that couldn't be had; it is said once. */
const missed = new Set<string>();

function registerComponents(kinds: Record<string, Class<Component>>) {
    for (const [key, Kind] of Object.entries(kinds)) WorldBase.world.registerComponent(Entity, Kind, key);
}

function registerSingles(kinds: Record<string, new () => object>) {
    for (const [key, Kind] of Object.entries(kinds)) WorldBase.world.registerSingle(new Kind(), key);
}

/** A system that can't be had is reported, and the school goes on without it. */
async function findSystem(place: SystemPlace): Promise<SystemClass | undefined> {
    const [name, module] = place.split('@');
    try {
        const System = (await loadModule(module))[name];
        if (!System) throw new Error(`${module} has no ${name}`);
        return System as SystemClass;
    } catch (error) {
        if ((error as { code?: string }).code !== 'ERR_MODULE_NOT_FOUND') reportFailure(MODULE, error);
        return undefined;
    }
}

async function registerSystems(places: Record<string, SystemPlace>, steps: string[]) {
    const { world } = WorldBase;
    const found = await Promise.all(Object.values(places).map(findSystem));
    for (const [i, key] of Object.keys(places).entries()) {
        const System = found[i];
        try {
            if (System) world.registerSystem(key, new System());
        } catch (error) {
            reportFailure(`${MODULE}, ${key}`, error);
        }
    }
    appendSystems(world, '', ...steps.filter((key) => world.getRunner(key)));
    const missing = Object.keys(places).filter((key) => !world.fetchSys(key) && !missed.has(key));
    for (const key of missing) missed.add(key);
    if (missing.length > 0) console.warn(`the school lives without ${missing.join(', ')}`);
}

/** Fills the school's world. The operations follow each other in this order. */
export const WorldBase = {
    world: undefined as unknown as World,

    initWorld() {
        const world = init();
        WorldBase.world = world;
        save_con.world = world;
        return world;
    },

    registerDataStoreC() {
        registerComponents(characterComponents);
        registerPersistedStores(WorldBase.world);
    },

    // The snapshot is read here: nobody listens yet.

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
        await addGlobalBtLib(world.fetchData(BehaviorLib).data);
        await WorldBase.registerLogicSys();
    },

    registerLogicSys: () => registerSystems(ruleSystems, ruleSteps),

    /** After the replay. */
    registerLiveSys(hasScreen: boolean) {
        const places = Object.entries(liveSystems).flatMap(([key, place]) => {
            if (typeof place === 'string') return [[key, place]];
            return hasScreen ? [[key, place.screen]] : [];
        });
        return registerSystems(Object.fromEntries(places), liveSteps);
    },
};
