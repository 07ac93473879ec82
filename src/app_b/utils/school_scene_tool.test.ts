/*
 * Checks the scene look-ups against a school that is really opened, with path searches on its grid
 * to prove that places can be reached. The first tests go through places and queues, the later
 * ones through names, attributes, positions, counters and taps. Several look-ups take no world, so
 * a test has to call `open` before it uses them, even if it ignores the result.
 */
import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcInteractC } from 'app_b/ecs/component/npc_fun_c';
import { SceneDataUpdateLoadCmdC } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getAllRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import { EconomyC } from 'app_b/scene/component/school_c';
import { usePlaces } from 'content/tables/queues';
import { describe, expect, it } from 'vitest';
import { NodeLib, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { PreferbEntytyDestroyCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { Entity, Multi } from 'zu_utils/util/ecs';
import { openEmptySchool } from './places.fixture';
import * as tool from './school_scene_tool';

function open(prepared = true) {
    const school = openEmptySchool({ prepared });
    const { world, grid } = school;
    const lib = world.single(NodeLib);
    const tree = world.single(SceneNodeTree);
    // Path searches start from this one cell, so a place counts as reachable only if it is
    // connected with it.
    const gate = grid.rayCasterTerrainIDWithWorldPos(19, 0, 24);
    return {
        ...school,
        lib,
        find: (uname: string) => tool.findPlaceOf(uname, lib, tree),
        // A missing place fails at once. A path needs more than one position, so an empty result
        // counts as unreachable.
        leadsTo: (place: number | null) => place !== null && grid.astarPositions(gate, place, 512).length > 1,
        unlockAll() {
            const decoration = world.single(DecorationStoreC);
            const commands = [world.single(PreferbEntytyDestroyCmdC), world.single(SceneDataUpdateLoadCmdC)];
            for (const { uname } of getAllRoomPlanCfg().values()) {
                const economy = world.single(EconomyC);
                if (decoration.info.unlockList.includes(uname)) continue;
                // The cast switches off type checking, so the order of these resources has to
                // match what `areaLockSuccess` expects.
                tool.areaLockSuccess(uname, [decoration, commands[0], commands[1], economy] as never, [lib]);
            }
        },
    };
}

describe('the places of the school', () => {
    it('are found by name, can be reached, and mostly exist before they are built', () => {
        const { find, leadsTo, unlockAll } = open(false);
        // The places are recorded first because `unlockAll` changes the same world, and the
        // comparison below needs the earlier state.
        const before = new Map(usePlaces.map(({ uname }) => [uname, find(uname)]));
        // Keeps names of the form school, room, piece. A name such as
        // 'school01$cla02$cla01_table$enter' has four parts and is checked separately.
        const planned = [...before].filter(([uname]) => uname.split('$').length === 3);
        expect(planned.filter(([, place]) => !leadsTo(place))).toEqual([]);
        expect(before.get('school01$cla02$cla01_table$enter')).toBeNull();

        unlockAll();
        // Unlocking must not move a place that was already known. Names without a place are
        // skipped, since they may gain one.
        for (const [uname, place] of before) if (place !== null) expect([uname, find(uname)]).toEqual([uname, place]);
        expect(leadsTo(find('school01$cla02$cla01_table$enter'))).toBe(true);
        expect([find('school01$attic'), find('school01$cla01$attic'), find('a$b$c$d')]).toEqual([null, null, null]);
    });

    it('connect every queue with its facilities, and have waiting places where queues need them', () => {
        const { world, find, leadsTo, grid } = open();
        const lines = world.fetchData(Entity, LineUpC);
        const waiting = ['fin01_lineup_start', 'can01_lineup_start'].map((name) => `school01$eventPoint$${name}`);
        for (const [id, line] of lines.iter()) {
            const uname = tool.byEidgetRealUname(id)!;
            // The name stands on both sides so that a failure tells which queue is wrong. Queues
            // other than the two in `waiting` must have no points.
            expect([uname, leadsTo(find(uname)), line.points.length > 0]).toEqual([
                uname,
                true,
                waiting.includes(uname),
            ]);
            for (const point of line.points) {
                expect(leadsTo(grid.rayCasterTerrainIDWithWorldPos(point[0], 0, point[2]))).toBe(true);
            }
            for (const facility of line.byUsedMap.keys())
                expect(leadsTo(find(tool.byEidgetRealUname(facility)!))).toBe(true);
        }
        // A queue without facilities passes the inner loop unchecked, so this makes sure that
        // enough queues have some.
        expect([...lines.iter().values()].filter((line) => line.byUsedMap.size > 0).length).toBeGreaterThan(15);
    });
});

describe('look-ups', () => {
    it('go from names to instances and entities and back', () => {
        open();
        const desk = 'school01$off01$off01_desk01';
        const eid = tool.byNamegetRealEid(desk)!;
        expect([tool.byEidgetRealUname(eid), tool.byEidgetRealPre(eid)?.uname]).toEqual([desk, desk]);
        // Unknown names and ids give null here, but the instance look-up below gives undefined.
        expect([tool.byNamegetRealEid('school01$nobody'), tool.byEidgetRealUname(1e6)]).toEqual([null, null]);
        expect(tool.byEidgetRealPre(1e6)).toBeUndefined();
        expect(tool.getClassRoomIdx('school01$cla06')).toBe('06');
    });

    it('choose and order the children of a room by their attributes', () => {
        const { lib } = open();
        const room = tool.byNamegetRealPre('school01$cla01')!;
        const given = tool.getSpecifiedList(lib.getPreferbPnodeCfgByPid('cla01'), 'close', '2');
        // Without this, the next check would also pass for an empty list.
        expect(given.length).toBeGreaterThan(0);
        expect(given.every(({ attrs }) => attrs.get('close') === '2')).toBe(true);
        // The list is reversed first, so the sort can't pass by merely keeping the order it was
        // given.
        const pieces = tool.comparePreAttr(tool.getSpecifiedList(room, 'isDecoration').reverse(), 'isDecoration');
        // The values have to run from 1 without gaps or duplicates, so the last one equals the
        // number of pieces. The descending sort below relies on that.
        expect(pieces.map(({ attrs }) => Number(attrs.get('isDecoration')))).toEqual(pieces.map((_, i) => i + 1));
        expect(tool.comparePreAttr(pieces, 'isDecoration', true)[0].attrs.get('isDecoration')).toBe(
            String(pieces.length),
        );
        expect(tool.findPreNodeEffectNode(tool.byNamegetRealPre('school01$cla06lock'))?.nodeName).toBe('eff_tips01');
        expect(tool.findPreNodeEffectNode(undefined)).toBeUndefined();
    });

    it('return the position of a piece, and a corrected one for nodes that stand for something beside them', () => {
        open();
        const room = tool.byNamegetRealPre('school01$cla02')!;
        const desk = tool.getAssignNameList(room, 'cla01_desk01')!;
        expect(tool.getRealSecondPrePRS(room, desk)).toEqual({ x: 36.5, y: 0, z: -4.5 });
        expect(tool.getRealSecondPrePRS(room, desk, 3)).toEqual({ x: 2, y: 2, z: 2 });
        // Inherits everything from the desk and overrides only the name, without changing the desk
        // itself. The different result therefore comes from the name alone: x goes from 36.5 to 34
        // and z from -4.5 to -13.
        const mark = Object.assign(Object.create(desk), { nodeName: 'cla01_desk' });
        expect(tool.getRealSecondPrePRS(room, mark)).toEqual({ x: 34, y: 0, z: -13 });
    });
});

it('a counter is loaded and removed together with its chef or clerk', () => {
    open();
    const data = new Map([['byusedRelation', 'school01$can01$lineup_byused02']]);
    tool.npcRelationPre(data);
    expect(tool.byNamegetRealEid('school01$can01$lineup_byused02')).not.toBeNull();
    tool.npcRelationPre(data, false);
    // Data without a relation must neither fail nor bring the counter back.
    tool.npcRelationPre(new Map());
    expect(tool.byNamegetRealEid('school01$can01$lineup_byused02')).toBeNull();
});

it('a tap triggers the interaction that a character waits for, and a reset notifies no listener', () => {
    const interactions = new Multi(Entity, NpcInteractC);
    const interaction = new NpcInteractC();
    interactions.insert(7, interaction);
    interaction.creat('doze_off');
    const notified: string[] = [];
    // Added after `insert` and `creat`, so the list records only what the two taps cause.
    interactions.addModifyListener(() => notified.push(interaction.interactType ?? ''));
    tool.eventInteract(7, [interactions]);
    // The second call passes the reset flag. It must leave the list at one entry, and afterwards
    // the character waits for nothing.
    tool.eventInteract(7, [interactions], true);
    expect([notified, interaction.getWait()]).toEqual([['doze_off'], null]);
});
