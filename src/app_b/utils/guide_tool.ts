import type { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';

/** Every guide counts its steps up to this one. */
export const GUIDE_OVER = 99;

/** Whether a guide at this step leads the player. Those that begin with step 0 say so. */
export const isUnderWay = (step: number, first = 1) => step >= first && step < GUIDE_OVER;

/** Who leads the player. The exam follows the first guide at once. */
const RUNS = {
    first: ({ isNewbie }) => isNewbie,
    exam: ({ middleEaxmStep }) => isUnderWay(middleEaxmStep, 0),
    // Its last step only waits for stars.
    tasks: ({ poupedQues }) => poupedQues >= 2 && poupedQues <= 4,
    flyers: ({ flyAd, clickFlyAd, clickParent }) => flyAd && (clickFlyAd || clickParent),
    library: ({ libraryStep }) => isUnderWay(libraryStep),
} satisfies Record<string, (record: NewBieStepStorC) => boolean>;

export type GuideName = keyof typeof RUNS;

/** The guide that leads the player now. Whatever falls due meanwhile waits for its end. */
export const guideNow = (record: NewBieStepStorC) =>
    (Object.keys(RUNS) as GuideName[]).find((name) => RUNS[name](record));

/** What the first guide lets the player buy, by its step. */
const PIECES: Record<number, string> = {
    8: 'cla01_desk01',
    9: 'cla01_waterdis',
    10: 'cla01_desk02',
    18: 'can01_table01',
    22: 'cla01_desk03',
    23: 'cla01_desk04',
    24: 'cla01_desk05',
    25: 'cla01_desk06',
    26: 'cla01_desk07',
    27: 'cla01_desk08',
};

export interface AskedPiece {
    room: string;
    nodeName: string;
    uname: string;
}

export function pieceAt(step: number): AskedPiece | undefined {
    const nodeName = PIECES[step];
    if (!nodeName) return undefined;
    const room = `school01$${nodeName.slice(0, 5)}`;
    return { room, nodeName, uname: `${room}$${nodeName}` };
}
