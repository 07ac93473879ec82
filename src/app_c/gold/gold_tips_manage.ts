import { popNew } from 'app_a/util/open';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/gold/gold_tips_manage': typeof import('app_c/gold/gold_tips_manage');
    }
}

interface Entry {
    profit: number;
    des: string;
}

const BASE = 264;
const STEP = 71;
const DELAY_MS = 100;

const entries: Entry[] = [];
let base = BASE;

/** Shows the amounts of a payment as notes below one another. Each note that closes removes the first entry. */
export const GoldTipsManage = {
    addInfo(profit: number, des: string) {
        entries.push({ profit, des });
    },

    removeInfo() {
        entries.shift();
    },

    getArrayLen: () => entries.length,

    setHeight(height = BASE) {
        base = height;
    },

    openMsgPage() {
        let place = 0;
        const timer = setInterval(() => {
            const entry = entries[place];
            if (entry) popNew('app_c-gold-gold_msg', { ...entry, hei: STEP * place + base });
            else clearInterval(timer);
            place++;
        }, DELAY_MS);
    },
};

/** Shows sample notes; for the browser's console. */
export function testMsg() {
    [335, 406, 477, 548].forEach((hei, i) => {
        setTimeout(popNew, DELAY_MS * i, 'app_c-gold-gold_msg', { profit: 50, des: '测试', hei });
    });
}
