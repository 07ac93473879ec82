import { Pool } from 'zu_common/scene/util/pool';
import { Component, writeNotify } from 'zu_utils/util/ecs';
import type { BehaviorTree } from './behavior_tree';

// Behaviour configurations refer to the framework's nodes as exports of this module.
export * from './behavior_composites';
export * from './behavior_leaves';
export * from './behavior_node';
export * from './behavior_tree';

/**
 * Behaviour of an entity. Writing the name of a behaviour starts it, even if it is running; writing undefined ends it.
 */
export class BehaviorC extends Component {
    private static readonly pool = new Pool(() => new BehaviorC());
    @writeNotify value: string | undefined = undefined;
    tree: BehaviorTree | undefined;

    static create(): BehaviorC {
        return BehaviorC.pool.take();
    }

    override recycle() {
        this.value = undefined;
        this.tree = undefined;
        BehaviorC.pool.give(this);
    }
}
