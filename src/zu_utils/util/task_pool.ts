/*
 * Stores tasks in linked lists and decides which one runs next. Ordered tasks with a priority have
 * one list per priority, while asynchronous ones share a single list, and tasks without priority
 * have two lists of their own. Running totals of the priorities let a single random number select
 * first the group, then the task. Tasks are copied into and out of the list nodes, so a node can
 * be reused at once, even if the running task queues another.
 */
import { randomInt } from 'zu_utils/math/math';
import type { AnyFunction } from './util';

export enum TaskType {
    /** Runs in no guaranteed order. */
    ASYNC = 0,
    /** Runs after the queued tasks of the same priority, except for `ASYNC` ones. */
    SYNC = 1,
    /** Runs before the queued tasks of the same priority, except for `ASYNC` ones. */
    IMMEDIATELY = 2,
}

export interface Task {
    func?: AnyFunction;
    args: unknown;
    priority: number;
    type: TaskType;
}

interface Node extends Task {
    next?: Node;
}

/** A linked list of tasks. Removed nodes are kept in `spare` and reused. */
class TaskQueue {
    /**
     * Shared by all queues. It does not shrink, so it holds as many nodes as were queued at the
     * busiest time.
     */
    private static spare?: Node;
    head?: Node;
    private tail?: Node;
    size = 0;

    append(task: Task) {
        const node = TaskQueue.createNode(task);
        if (this.tail) this.tail.next = node;
        else this.head = node;
        this.tail = node;
        this.size++;
    }

    prepend(task: Task) {
        const node = TaskQueue.createNode(task);
        node.next = this.head;
        this.head = node;
        // In an empty list the new node is also the last one.
        this.tail ??= node;
        this.size++;
    }

    /** Removes the node after `previous`, or the first one, and copies its task into `out`. */
    remove(out: Task, previous?: Node) {
        // The caller must make sure that this node exists, as an empty list would fail here.
        const node = (previous ? previous.next : this.head) as Node;
        if (previous) previous.next = node.next;
        else this.head = node.next;
        // When the only node is removed, `previous` is undefined, which empties the tail too.
        if (node === this.tail) this.tail = previous;
        this.size--;
        copy(node, out);
        // Drops the references, so that a spare node does not keep the function and its arguments
        // in memory.
        node.func = undefined;
        node.args = undefined;
        node.next = TaskQueue.spare;
        TaskQueue.spare = node;
    }

    private static createNode(task: Task): Node {
        const node: Node = TaskQueue.spare ?? { args: undefined, priority: 0, type: TaskType.SYNC };
        // A new node has no successor, so this leaves the spare list empty in that case.
        TaskQueue.spare = node.next;
        node.next = undefined;
        copy(task, node);
        return node;
    }
}

function copy(from: Task, to: Task) {
    to.func = from.func;
    to.args = from.args;
    to.priority = from.priority;
    to.type = from.type;
}

/** Queued tasks. Those with a priority run first, chosen at random with a probability in proportion to it. */
export class TaskPool {
    /**
     * Holds no empty queues: one is added for its first task and retired with its last.
     */
    private readonly sync = new Map<number, TaskQueue>();
    private syncSize = 0;
    /**
     * Sum of the priorities of all tasks in `sync`. It must change with each of them, since
     * `popSync` relies on it to find a queue.
     */
    private syncWeight = 0;
    private readonly syncZero = new TaskQueue();
    private readonly async = new TaskQueue();
    private asyncWeight = 0;
    private readonly asyncZero = new TaskQueue();
    private readonly spareQueues: TaskQueue[] = [];
    /**
     * Reused for each call, to pass a task to a queue or to receive the discarded ones.
     */
    private readonly task: Task = { args: undefined, priority: 0, type: TaskType.SYNC };

    push(func: AnyFunction, args?: unknown, priority = 0, type = TaskType.IMMEDIATELY) {
        const { task } = this;
        task.func = func;
        task.args = args;
        task.priority = priority;
        task.type = type;
        const queue = this.queueOf(priority, type);
        if (type === TaskType.ASYNC || type === TaskType.SYNC) queue.append(task);
        else queue.prepend(task);
        // Tasks without a positive priority have no weight. Their number is known from their
        // queues.
        if (!(priority > 0)) return;
        if (type === TaskType.ASYNC) {
            this.asyncWeight += priority;
        } else {
            this.syncSize++;
            this.syncWeight += priority;
        }
    }

    /** Removes the next task and copies it into `out`. Returns false if there is none. */
    pop(out: Task): boolean {
        const weight = this.syncWeight + this.asyncWeight;
        if (weight === 0) return this.popZero(out);
        // With an ordered weight of 10 and an asynchronous one of 5, the numbers 0 to 9 select an
        // ordered task, and 10 to 14 an asynchronous one.
        const drawn = randomInt(0, weight - 1);
        if (drawn < this.syncWeight) this.popSync(out, drawn);
        else this.popAsync(out, drawn - this.syncWeight);
        return true;
    }

    size() {
        return this.syncSize + this.syncZero.size + this.async.size + this.asyncZero.size;
    }

    getPrioritySize(priority: number): number {
        return this.orderedQueue(priority)?.size ?? 0;
    }

    /**
     * Discards the ordered tasks of one priority and returns their number. Asynchronous tasks are
     * kept, as in `getPrioritySize`, which does not count them.
     */
    clear(priority: number): number {
        const queue = this.orderedQueue(priority);
        const count = queue?.size ?? 0;
        for (let i = 0; i < count; i++) queue?.remove(this.task);
        if (priority > 0 && queue) {
            this.syncSize -= count;
            this.syncWeight -= priority * count;
            this.retire(priority, queue);
        }
        return count;
    }

    private orderedQueue(priority: number): TaskQueue | undefined {
        return priority > 0 ? this.sync.get(priority) : this.syncZero;
    }

    private queueOf(priority: number, type: TaskType): TaskQueue {
        if (!(priority > 0)) return type === TaskType.ASYNC ? this.asyncZero : this.syncZero;
        if (type === TaskType.ASYNC) return this.async;
        let queue = this.sync.get(priority);
        if (!queue) {
            queue = this.spareQueues.pop() ?? new TaskQueue();
            this.sync.set(priority, queue);
        }
        return queue;
    }

    /**
     * The queue must be empty, because it is reused for the next new priority.
     */
    private retire(priority: number, queue: TaskQueue) {
        this.sync.delete(priority);
        this.spareQueues.push(queue);
    }

    private popSync(out: Task, drawn: number) {
        let rest = drawn;
        for (const [priority, queue] of this.sync) {
            // Each queue covers as many numbers as its tasks weigh together. With three tasks of
            // priority 5 and one of priority 2, the number 15 leaves 0 after the first queue, so
            // the second is chosen. Within a queue the first task is taken, which keeps their
            // order.
            rest -= priority * queue.size;
            if (rest >= 0) continue;
            queue.remove(out);
            this.syncSize--;
            this.syncWeight -= priority;
            if (queue.size === 0) this.retire(priority, queue);
            return;
        }
    }

    private popAsync(out: Task, drawn: number) {
        let rest = drawn;
        let previous: Node | undefined;
        let node = this.async.head as Node;
        // Tasks of priority 1 and 3 cover the number 0 and the numbers 1 to 3. The check of `next`
        // ends the search at the last node at the latest.
        while (rest >= node.priority && node.next) {
            rest -= node.priority;
            previous = node;
            node = node.next;
        }
        this.asyncWeight -= node.priority;
        this.async.remove(out, previous);
    }

    private popZero(out: Task): boolean {
        const { syncZero, asyncZero } = this;
        const count = syncZero.size + asyncZero.size;
        if (count === 0) return false;
        // Draws between the lists by their sizes: with three ordered tasks and one asynchronous,
        // the ordered list is chosen in 3 of 4 cases. If one list is empty, the other is taken
        // without a draw.
        const isOrdered = asyncZero.size === 0 || (syncZero.size !== 0 && randomInt(0, count - 1) < syncZero.size);
        (isOrdered ? syncZero : asyncZero).remove(out);
        return true;
    }
}
