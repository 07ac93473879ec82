import type { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';

/** Step of the exam guide, the task guide and the library guide once they are finished. */
export const GUIDE_OVER = 99;

/** Whether a guide is running at this step. `first` is the step at which it starts. */
export const isUnderWay = (step: number, first = 1) => step >= first && step < GUIDE_OVER;

/**
 * Conditions for each guide to be running; the first match counts. The exam guide directly follows the first guide, so
 * it is already running at step 0.
 */
const RUNS = {
    first: ({ isNewbie }) => isNewbie,
    exam: ({ middleEaxmStep }) => isUnderWay(middleEaxmStep, 0),
    // Step 5, the last one, only waits until the player uses the principal's skill.
    tasks: ({ poupedQues }) => poupedQues >= 2 && poupedQues <= 4,
    flyers: ({ flyAd, clickFlyAd, clickParent }) => flyAd && (clickFlyAd || clickParent),
    library: ({ libraryStep }) => isUnderWay(libraryStep),
} satisfies Record<string, (record: NewBieStepStorC) => boolean>;

export type GuideName = keyof typeof RUNS;

/** Returns the name of the running guide, if any. */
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
