import type { Decoration } from 'app_b/ecs/component/school_store_c';
import type { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';

/** The parts of a facility's name: room, whole name, name within the room. Other names have none. */
export function decomposeUname(uname: string): { parent: string; uname: string; nodeName: string } | null {
    const parts = uname.split('$');
    return parts.length === 3 ? { parent: `${parts[0]}$${parts[1]}`, uname, nodeName: parts[2] } : null;
}

/** The rows whose attributes a school enjoys: of each facility all levels up to the one that it has. */
export function getRoomPlanUnlockFacilities(rows: readonly FacilitiesCfg[], info: Decoration): FacilitiesCfg[] {
    return [...info.decorationLevel].flatMap(([uname, level]) => {
        const room = decomposeUname(uname)?.parent;
        const pid = info.nodeTree.get(uname);
        if (!room || !pid || !info.unlockList.includes(room)) return [];
        const isBuilt = (row: FacilitiesCfg) => row.room === room && row.level <= level && pid.includes(row.pid);
        return rows.filter((row) => isBuilt(row) && (!row.uname || row.uname === uname));
    });
}
