import type { Look } from './people';

const [mint, lilac, sky, rose, coral, sun, teal] = [
    ...['#4FBB45', '#9474DC', '#3E9FE9', '#E58AA6'],
    ...['#F26649', '#FFBD2B', '#35B3A2'],
];

/** Looks of all candidates by their id in the staff tables. They fit the name and the description there. */
export const staffLooks: Record<number, Look> = {
    91001: { hair: 'short', color: 'brown', dress: rose },
    91002: { hair: 'spiky', color: 'ginger', dress: mint },
    91003: { hair: 'parted', behind: 'bob', color: 'ginger', extra: 'flower', dress: coral },
    92001: { hair: 'fringe', behind: 'bun', color: 'black', extra: 'glasses', dress: lilac },
    92002: { hair: 'fringe', behind: 'tails', color: 'navy', extra: 'pencil', dress: sun },
    92003: { hair: 'parted', color: 'black', extra: 'glasses', dress: sky },
    92004: { hair: 'parted', behind: 'long', color: 'navy', dress: coral },
    92005: { hair: 'spiky', color: 'brown', mood: 'glad', dress: sun },
    93001: { hair: 'parted', color: 'black', extra: 'glasses', dress: mint },
    93002: { hair: 'fringe', behind: 'long', color: 'brown', dress: teal },
    93003: { hair: 'spiky', color: 'ginger', dress: sky },
    93012: { hair: 'fringe', behind: 'long', color: 'brown', dress: rose },
    94001: { hair: 'short', color: 'brown', dress: teal },
    94002: { hair: 'short', color: 'grey', extra: 'moustache', dress: sky },
    94003: { hair: 'thin', color: 'grey', extra: 'glasses', dress: sun },
    95001: { hair: 'thin', color: 'grey', extra: 'beard', dress: lilac },
    95002: { hair: 'short', color: 'grey', extra: 'glasses', dress: teal },
    95003: { hair: 'thin', color: 'grey', extra: 'beard', dress: sun },

    81001: { hair: 'thin', color: 'grey', extra: 'glasses', dress: rose },
    82001: { hair: 'short', color: 'brown', dress: coral },
    82002: { hair: 'thin', color: 'grey', extra: 'beard', dress: rose },
    83001: { hair: 'fringe', behind: 'tails', color: 'navy', extra: 'pencil', dress: mint },
    84001: { hair: 'parted', behind: 'bob', color: 'ginger', extra: 'flower', dress: teal },
    84002: { hair: 'fringe', behind: 'long', color: 'black', dress: coral },

    71001: { hair: 'short', color: 'ginger', dress: sun, isCook: true },
    72001: { hair: 'short', color: 'black', mood: 'glad', dress: coral, isCook: true },
    72002: { hair: 'parted', behind: 'long', color: 'brown', dress: rose, isCook: true },
    72003: { hair: 'short', color: 'black', extra: 'moustache', dress: sky, isCook: true },
    73001: { hair: 'thin', color: 'grey', extra: 'glasses', mood: 'glad', dress: mint, isCook: true },
    74001: { hair: 'thin', color: 'grey', extra: 'beard', dress: lilac, isCook: true },
};
