/** The open lines of each player, the oldest first. Nobody has so many that others find no place. */
export class Lines<T> {
    private readonly byPlayer = new Map<string, T[]>();

    constructor(private readonly most: number) {}

    /** Gives the line that has to end for the new one. */
    open(player: string, line: T): T | undefined {
        const lines = [...(this.byPlayer.get(player) ?? []), line];
        const oldest = lines.length > this.most ? lines.shift() : undefined;
        this.byPlayer.set(player, lines);
        return oldest;
    }

    close(player: string, line: T): void {
        const rest = this.byPlayer.get(player)?.filter((other) => other !== line);
        if (rest?.length) this.byPlayer.set(player, rest);
        else this.byPlayer.delete(player);
    }
}
