/**
 * The open lines of each player, the oldest first. Nobody has so many that others find no place. Whoever isn't known
 * shares the lines of strangers.
 */
export class Connections<T> {
    private readonly byPlayer = new Map<string | undefined, T[]>();

    constructor(
        private readonly maxPerPlayer: number,
        private readonly maxAnonymous: number,
    ) {}

    /** Gives the line that has to end for the new one. */
    open(player: string | undefined, line: T): T | undefined {
        const max = player === undefined ? this.maxAnonymous : this.maxPerPlayer;
        const connections = [...(this.byPlayer.get(player) ?? []), line];
        const oldest = connections.length > max ? connections.shift() : undefined;
        this.byPlayer.set(player, connections);
        return oldest;
    }

    close(player: string | undefined, line: T): void {
        const rest = this.byPlayer.get(player)?.filter((other) => other !== line);
        if (rest?.length) this.byPlayer.set(player, rest);
        else this.byPlayer.delete(player);
    }
}
