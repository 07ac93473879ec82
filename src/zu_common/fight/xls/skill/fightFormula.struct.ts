type Side<K extends string> = { data: Record<K, number> };

/** All formulas have the same seven parameters. These use the attacker, the target and the added damage. */
export const damage_hit = (
    _skill: unknown,
    attacker: Side<'attack'>,
    target: Side<'defend'>,
    _buff: unknown,
    _type: unknown,
    _phase: unknown,
    extra: number,
) => attacker.data.attack - target.data.defend + extra;

export const magic_hit = (...[, attacker, , , , , extra]: Parameters<typeof damage_hit>) =>
    attacker.data.attack + extra;
