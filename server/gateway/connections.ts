/** Open connections by player, oldest first. Connections without an account share one limit. */
export class Connections<T> {
    private readonly byPlayer = new Map<string | undefined, T[]>();

    constructor(
        private readonly maxPerPlayer: number,
        private readonly maxAnonymous: number,
    ) {}

    /** Adds a connection. Beyond the limit, returns the oldest one, which must be closed. */
    open(player: string | undefined, connection: T): T | undefined {
        const max = player === undefined ? this.maxAnonymous : this.maxPerPlayer;
        const connections = [...(this.byPlayer.get(player) ?? []), connection];
        const oldest = connections.length > max ? connections.shift() : undefined;
        this.byPlayer.set(player, connections);
        return oldest;
    }

    close(player: string | undefined, connection: T): void {
        const rest = this.byPlayer.get(player)?.filter((other) => other !== connection);
        if (rest?.length) this.byPlayer.set(player, rest);
        else this.byPlayer.delete(player);
    }
}
