import { NpcDormancyStateC } from 'app_b/ecs/component/npc_fun_c';
import { FoodNumC } from 'app_b/ecs/component/school_fun_c';
import { FrameTime } from 'zu_common/scene/single/global';
import {
    type DestroyEvent,
    Entity,
    listenDestroy,
    listenModify,
    type ModifyEvent,
    type Multi,
    read,
    type Single,
    write,
} from 'zu_utils/util/ecs';

/** Simulated time that a dish takes. */
const DISH_MS = 5500;

/** Counts the dishes that cooking chefs make. */
export class NpcDormancySys {
    private readonly cooks = new Set<number>();
    private lastDish = 0;

    @listenModify([Entity, NpcDormancyStateC])
    @read([Entity, NpcDormancyStateC])
    updateDirty({ id }: ModifyEvent, [states]: [Multi<NpcDormancyStateC>]) {
        if (states.get(id)?.get() === 'cook') this.cooks.add(id);
        else this.cooks.delete(id);
    }

    @listenDestroy([Entity, NpcDormancyStateC])
    leave({ id }: DestroyEvent) {
        this.cooks.delete(id);
    }

    @read(FrameTime)
    @write(FoodNumC)
    run([{ data: frame }]: [Single<FrameTime>], [{ data: food }]: [Single<FoodNumC>]) {
        if (this.cooks.size === 0 || frame.count - DISH_MS / frame.frameInterval <= this.lastDish) return;
        this.lastDish = frame.count;
        for (let i = this.cooks.size; i > 0; i--) food.num++;
    }
}
