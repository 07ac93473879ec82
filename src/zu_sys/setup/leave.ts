/** A device that can't write any more must not keep the player in. */
const longestWait = 5000;

const duties = new Set<() => Promise<unknown>>();

/** What has to be over before the game is left: a save that is being written, for one. */
export const finishFirst = (duty: () => Promise<unknown>) => void duties.add(duty);

/** Ends this run: a page begins anew, other hosts close the game. */
export const leave = async () => {
    const finished = Promise.allSettled([...duties].map((duty) => duty()));
    await Promise.race([finished, new Promise((done) => setTimeout(done, longestWait))]);
    location.reload();
};
