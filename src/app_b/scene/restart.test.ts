import { save_con } from 'app_a/cmd/data_con';
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { AppointNpcCmdC, RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC, NpcIdxC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { AdvertCmdC, AreaRoomUnlockCmd } from 'app_b/ecs/component/school_cmd_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { CardInfoSingle } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { type Device, openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { PreferbEntytyIndex, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { FrameTime } from 'zu_common/scene/single/global';
import { Entity, type World } from 'zu_utils/util/ecs';

const isNewPupil = (uname: string, type: number) => type === NpcType.stu && Number(uname.slice(-2)) > 40;

/** What a player would miss. Pupils who came since may still have been on their way to enrol: those go. */
function look(world: World) {
    const get = <T extends object>(single: new () => T) => world.fetchData(single).data as T;
    const roster = [...get(NpcStoreC).getNpcMap()].filter(([uname, type]) => !isNewPupil(uname, type));
    const people = roster.map(([uname, type]) => {
        const eid = get(PreferbEntytyIndex).getEntryByUname(uname) ?? 0;
        const { idx } = world.fetchData(Entity, NpcIdxC).get(eid) ?? {};
        const data = world.fetchData(Entity, NpcFreeDataC).get(eid)?.getAllFreeData();
        return [uname, type, idx, data?.get('cfgId') ?? data?.get('classDesk')];
    });
    return {
        frame: get(FrameTime).count,
        time: { ...get(TimelineC).schoolTimeInfo },
        state: get(GlobalSchoolState).get(),
        spent: get(CurrencyStoreC).info.cost,
        built: [...get(DecorationStoreC).info.nodeTree.keys()],
        standing: [...get(SceneNodeTree).get().keys()].filter((uname) => !uname.includes('_mod_')).sort(),
        people,
        posts: structuredClone(get(ClassroomBindStoreC).dirty),
        cards: structuredClone(get(CardInfoSingle).getCardInfo()),
    };
}

const written = () => new Promise((resolve) => setTimeout(resolve));

test('a school that stops at any write comes back as it was then', async () => {
    const save: Device = new Map();
    const { world, run } = await openSchool({ save });
    const get = <T extends object>(single: new () => T) => world.fetchData(single).data as T;
    const hire = (type: number, id: number) => () => get(RecruitNpcCmdC).setCmd(type, true, id);
    const commands: Record<number, () => void> = {
        100() {
            get(AdvertCmdC).info = { money: 50_000, buff: 0 };
            get(AreaRoomUnlockCmd).info = { areaPrefix: 'school01$cla06lock', rayId: 0, pos: [] };
        },
        1000: hire(NpcType.tea, 93003),
        3000: () => get(AppointNpcCmdC).appointNpc(6, 'Math', 11),
        5001: hire(NpcType.tea, 91002),
        9000: () => get(RecruitNpcCmdC).setCmd(NpcType.fin, false, 83001, clerk),
        9050: () => get(CardInfoSingle).setCardInfo(102, { num: 1, level: 1 }),
    };

    const [clerk] = [...get(NpcStoreC).getNpcMap()].find(([, type]) => type === NpcType.fin)!;

    const stops: Device[] = [];
    const set = save.set.bind(save);
    save.set = (key, value) => {
        stops.push(new Map(set(key, value)));
        return save;
    };
    const snapshots = vi.spyOn(save_con, 'saveSnapShotToFile');
    const logs = vi.spyOn(save_con, 'saveCmdListToFile');
    const looks = new Map([[get(FrameTime).count, look(world)]]);
    for (let frame = 0; frame < 13000; frame++) {
        commands[frame]?.();
        // A command in the very frame of a snapshot.
        if (snapshots.mock.calls.length === 3) {
            snapshots.mockClear();
            hire(NpcType.fin, 84002)();
        }
        logs.mockClear();
        run(1);
        if (logs.mock.calls.length === 0) continue;
        looks.set(get(FrameTime).count, look(world));
        await written();
    }
    vi.restoreAllMocks();

    expect(stops.length).toBeGreaterThan(20);
    for (const stop of stops) {
        const again = look((await openSchool({ save: stop })).world);
        expect(again).toEqual(looks.get(again.frame));
    }
}, 60_000);
