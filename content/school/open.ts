import { WaitStateFlag } from 'app_b/constant/school_con';
import { LoginMainEndCmdC, UnlockAreaRoomControlCmdC } from 'app_b/ecs/component/school_fun_c';
import { startSchool } from 'app_b/scene/start_school';
import { makeGridDescription } from 'content/grid/data';
import { loadTables } from 'content/tables/files';
import { HexMap } from 'zu_common/hexmapruntime/hexmap';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { FrameTime } from 'zu_common/scene/single/global';
import { calcRun } from 'zu_common/scene/util/init_util';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type ModifyEvent, type Single, type World, write } from 'zu_utils/util/ecs';

/** Data that a device keeps when the game is closed, by key. */
export type Device = Map<string, unknown>;

let device: Device = new Map();
let grid: ReturnType<typeof makeGridDescription> | undefined;

const store = {
    has: async (key: string) => device.has(key),
    read: async (key: string) => device.get(key),
    write: async (key: string, value: unknown) => void device.set(key, structuredClone(value)),
    delete: async (key: string) => void device.delete(key),
};

/** Completes a room as soon as it is paid for. In the game, the building site does so after a few seconds. */
class Builders {
    @listenModify(UnlockAreaRoomControlCmdC)
    @write(UnlockAreaRoomControlCmdC)
    build(_event: ModifyEvent, _world: World, [{ data: command }]: [Single<UnlockAreaRoomControlCmdC>]) {
        if (command.info?.state === WaitStateFlag.pending)
            command.info = { ...command.info, state: WaitStateFlag.success };
    }
}

export interface School {
    world: World;
    /** Saved data. Passed to `openSchool`, it opens the same school again. */
    save: Device;
    /** Simulates this number of frames at full speed. A game second has 62.5 of them, a day 45,000. */
    run(frames: number): void;
}

interface Options {
    save?: Device;
    /** Random seed of a new school. */
    seed?: number;
    /** Creates the school if `save` has no snapshot. By default, creates the prepared one. */
    begin?: (world: World) => void;
    /** Whether the caller completes new rooms itself, as the building sites do in the game. */
    isWatched?: boolean;
}

/** Opens a school without a screen. */
export async function openSchool({ save = new Map(), seed = 1, begin, isWatched }: Options = {}): Promise<School> {
    // Lets the previous school finish its writes first: they belong to its own device.
    await new Promise((resolve) => setTimeout(resolve));
    device = save;
    if (!save.has('seed')) save.set('seed', seed);
    ZUSYS.Store.createStore = async () => store as unknown as Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;
    loadTables();
    HexMap.GridMap.clear();
    grid ??= makeGridDescription();
    HexUtil.createGridFormatByJson({ ...grid, terrainData: grid.terrainData.slice() });
    const world = await startSchool({ begin });
    if (!isWatched) world.registerSystem('builders', new Builders());
    world.single(LoginMainEndCmdC).state = true;
    const frame = world.single(FrameTime);
    return {
        world,
        save,
        run(frames) {
            frame.maxCount = frame.count + frames;
            calcRun(world);
            frame.maxCount = Number.MAX_SAFE_INTEGER;
        },
    };
}
