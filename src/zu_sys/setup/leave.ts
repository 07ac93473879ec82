/** A device that can't write any more must not keep the player in. */
const longestWait = 5000;

const duties = new Set<() => Promise<unknown>>();

/** What has to be over before the game is left: a save that is being written, for one. It fails if something would be lost. */
export const finishFirst = (duty: () => Promise<unknown>) => void duties.add(duty);

/** Whether nothing would be lost if the game were left now. */
export const finish = async () => {
    const finished = Promise.allSettled([...duties].map((duty) => duty()));
    const patience = new Promise<undefined>((done) => setTimeout(done, longestWait));
    const results = await Promise.race([finished, patience]);
    return !!results?.every(({ status }) => status === 'fulfilled');
};

/** Ends this run: a page begins anew, other hosts close the game. */
export const leave = async () => {
    await finish();
    location.reload();
};
