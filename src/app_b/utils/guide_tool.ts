import type { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';

/** Step of every guide that is finished. */
export const GUIDE_OVER = 99;

/** Whether a guide is running at this step. `first` is the step at which it starts. */
export const isUnderWay = (step: number, first = 1) => step >= first && step < GUIDE_OVER;

/** Whether each guide is running. The exam guide directly follows the first one, so its step 0 counts too. */
const RUNS = {
    first: ({ isNewbie }) => isNewbie,
    exam: ({ middleEaxmStep }) => isUnderWay(middleEaxmStep, 0),
    // Step 5, the last one, only waits for stars.
    tasks: ({ poupedQues }) => poupedQues >= 2 && poupedQues <= 4,
    flyers: ({ flyAd, clickFlyAd, clickParent }) => flyAd && (clickFlyAd || clickParent),
    library: ({ libraryStep }) => isUnderWay(libraryStep),
} satisfies Record<string, (record: NewBieStepStorC) => boolean>;

export type GuideName = keyof typeof RUNS;

/** Returns the running guide, if any. Events that become due in the meantime are postponed until it ends. */
export const guideNow = (record: NewBieStepStorC) =>
    (Object.keys(RUNS) as GuideName[]).find((name) => RUNS[name](record));

/** Furniture that the first guide lets the player buy, by step. */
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

export interface GuidedPiece {
    room: string;
    nodeName: string;
    uname: string;
}

export function pieceAt(step: number): GuidedPiece | undefined {
    const nodeName = PIECES[step];
    if (!nodeName) return undefined;
    const room = `school01$${nodeName.slice(0, 5)}`;
    return { room, nodeName, uname: `${room}$${nodeName}` };
}
