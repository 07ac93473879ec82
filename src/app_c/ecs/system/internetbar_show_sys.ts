import { INTERNET_PLAYTYPE } from 'app_b/constant/internet_con';
import { InternetShowCmdC } from 'app_b/ecs/component/school_show_c';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { listenModify, type World } from 'zu_utils/util/ecs';

interface CardTable {
    changeCard(): void;
    moveTeaCard(middle: number, kind: number): void;
    clickFarCard(): void;
    insight(): void;
}

const { OPEN, MOVE, FIGHT, FAR, INSIFHT } = INTERNET_PLAYTYPE;

const MOVES: Record<number, (table: CardTable) => void> = {
    [OPEN]: (table) => table.changeCard(),
    [MOVE]: (table) => table.moveTeaCard(0.5, MOVE),
    [FIGHT]: (table) => table.moveTeaCard(-0.5, FIGHT),
    [FAR]: (table) => table.clickFarCard(),
    [INSIFHT]: (table) => table.insight(),
};

/** Shows the moves of the internet café's game on its screen. */
export class InternetBarShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(InternetShowCmdC)
    showInternet() {
        const table = PageManage.getPage('app_c-internet_bar-client-internet_bar') as unknown as CardTable | null;
        if (table) MOVES[this.world.single(InternetShowCmdC).cardState as number]?.(table);
    }
}
