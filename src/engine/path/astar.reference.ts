import { costOf, STEPS, type StepGraph } from './step_graph';

/**
 * Simple search with which the tests compare `AStarGrid`. Returns the cost of the shortest path, or undefined if there
 * is none.
 */
export function searchCost(graph: StepGraph, start: number, goal: number): number | undefined {
    const open = new Map([[start, 0]]);
    const closed = new Set<number>();
    while (open.size > 0) {
        const [point, cost] = [...open].reduce((least, entry) => (entry[1] < least[1] ? entry : least));
        if (point === goal) return cost;
        open.delete(point);
        closed.add(point);
        STEPS.forEach((_, step) => {
            const next = graph.next[point * 8 + step];
            if (next < 0 || closed.has(next)) return;
            open.set(next, Math.min(open.get(next) ?? Number.POSITIVE_INFINITY, cost + costOf(step)));
        });
    }
    return undefined;
}
