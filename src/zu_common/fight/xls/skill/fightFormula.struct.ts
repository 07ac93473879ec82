type Side<K extends string> = { data: Record<K, number> };

/** Attack minus defence, plus extra damage. All formulas have the same seven parameters, even if they use fewer. */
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
