import type { BuffCfg, CardCfg, CardLevelCfg } from 'app_b/cfg/card/card_buff.struct';
import type { OwnedCard } from 'app_b/scene/component/school_c';

/** A card as the album shows it. */
export interface AlbumCard {
    /** The card's number. */
    group: number;
    name: string;
    /** 0 until the player has found the card. */
    level: number;
    quality: string;
    /** Suffix in the name of the frame's image. */
    bgimg: string;
    imgname: string;
    /** Number of pieces that the player has, limited to `maxnum`. */
    currnum: number;
    /** Total number of pieces required for the next level. */
    maxnum: number;
    des: string;
    /** Income from the card's buffs; empty if the card has no buffs. */
    buff: string;
    time: string;
}

const QUALITIES: Record<number, Pick<AlbumCard, 'quality' | 'bgimg'>> = {
    1: { quality: '普通', bgimg: '' },
    2: { quality: '稀有', bgimg: '_zi' },
    3: { quality: '传说', bgimg: '_cheng' },
    4: { quality: '神话', bgimg: '_hong' },
};
const rowId = (group: number, level: number) => 10 * group + level;

type Rows<T> = ReadonlyMap<number, T>;

export function albumOf(
    cards: Rows<CardCfg>,
    levels: Rows<CardLevelCfg>,
    buffs: Rows<BuffCfg>,
    owned: ReadonlyMap<number, OwnedCard>,
): AlbumCard[] {
    const groups = new Set([...cards.keys()].map((id) => Math.floor(id / 10)));
    return [...groups].flatMap((group) => {
        const first = cards.get(rowId(group, 1));
        if (!first) return [];
        const card = owned.get(group);
        // After the last upgrade, the stored level is one above the card's last row.
        let level = card?.level ?? 0;
        while (level > 1 && !cards.has(rowId(group, level))) level--;
        const threshold = levels.get(level)?.upgrade ?? 1;
        const { name, quality, photo, des, affect, time } = cards.get(rowId(group, level)) ?? first;
        return {
            ...{ group, name, level, des, time, imgname: photo, ...QUALITIES[quality] },
            currnum: card ? (level < card.level ? threshold : card.num) : 0,
            maxnum: card ? threshold : 1,
            buff: affect.map((id) => buffs.get(id)?.income ?? '').join(''),
        };
    });
}
