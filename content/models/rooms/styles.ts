import type { FloorStyle } from './floors';
import type { WallStyle } from './walls';

interface RoomStyle extends WallStyle {
    floor: FloorStyle;
}

const plank = (tones: string[], gap: string): FloorStyle => ({ tones, gap });

/** Colours by the first three letters of a room's id. They differ, so that players recognise a room from afar. */
const styles: Record<string, RoomStyle> = {
    cla: {
        inside: '#FFF8EA',
        lower: '#9BE3CA',
        outside: '#FF9E7A',
        plinth: '#D9705A',
        floor: plank(['#F8DCAE', '#F3D3A0', '#FAE2B9'], '#E3C08C'),
    },
    can: {
        inside: '#FFF8EE',
        lower: '#FFBE9C',
        outside: '#7FC9D9',
        plinth: '#5AA9BD',
        floor: plank(['#FFF9EC', '#CDEEDF'], '#B9DCCB'),
    },
    fin: {
        inside: '#FFF9EE',
        lower: '#FFD277',
        outside: '#9A7BE8',
        plinth: '#7C5FCB',
        floor: plank(['#FFEBD0', '#FFE2BE', '#FFF0DB'], '#EBCBA0'),
    },
    off: {
        inside: '#FFF8F0',
        lower: '#C9B8FF',
        outside: '#5CCFB0',
        plinth: '#38AE93',
        floor: plank(['#EFE4FF', '#E5D8FB', '#F5EDFF'], '#CFC0EC'),
    },
    sho: {
        inside: '#FFFAF0',
        lower: '#FFC6D2',
        outside: '#FFC640',
        plinth: '#E59A25',
        floor: plank(['#FFF6DE', '#FFEBC0'], '#E8CE98'),
    },
    lib: {
        inside: '#FFF8EC',
        lower: '#A9D4FF',
        outside: '#B9713D',
        plinth: '#8F5630',
        floor: plank(['#EBCDA4', '#E2BF92', '#F0D7B3'], '#CDA877'),
    },
    was: {
        inside: '#F6FCFF',
        lower: '#A8E6F2',
        outside: '#7FB7F2',
        plinth: '#5D97D8',
        floor: plank(['#FFFFFF', '#D6F0F7'], '#B4D9E4'),
    },
    hea: {
        inside: '#FFF6EE',
        lower: '#FFB3A6',
        outside: '#FF6B57',
        plinth: '#D9503F',
        floor: plank(['#FBDCC9', '#F5CFB8', '#FFE6D6'], '#E3B79D'),
    },
    gua: {
        inside: '#FFF8EE',
        lower: '#FFD9A0',
        outside: '#3E7BE6',
        plinth: '#2F5FC4',
        floor: plank(['#F3DDBE', '#ECD2AE', '#F8E6CC'], '#D6B68A'),
    },
    gam: {
        inside: '#F4EEFF',
        lower: '#B9A2F5',
        outside: '#5B4BB8',
        plinth: '#46389A',
        floor: plank(['#D9CDF7', '#CDBFF2', '#E3DAFB'], '#B3A2DF'),
    },
    aff: {
        inside: '#FFFAF0',
        lower: '#C9DDB0',
        outside: '#8FB86F',
        plinth: '#6F9652',
        floor: plank(['#EFE3CC', '#E7D8BD', '#F4EBD9'], '#CFBD9B'),
    },
    ele: {
        inside: '#F8FAFD',
        lower: '#FFD277',
        outside: '#7F8FB5',
        plinth: '#5F6F98',
        floor: plank(['#DDE3EC', '#D2DAE6'], '#B5C0D1'),
    },
};

export const styleOf = (id: string): RoomStyle => styles[id.slice(0, 3)] ?? styles.gua;
