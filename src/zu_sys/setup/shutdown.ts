/** A device that can't write any more must not keep the player in. */
const SHUTDOWN_TIMEOUT_MS = 5000;

const shutdownTasks = new Set<() => Promise<unknown>>();

/** What has to be over before the game is left: a save that is being written, for one. It fails if something would be lost. */
export const addShutdownTask = (duty: () => Promise<unknown>) => void shutdownTasks.add(duty);

/** Whether nothing would be lost if the game were left now. */
export const finish = async () => {
    const finished = Promise.allSettled([...shutdownTasks].map((duty) => duty()));
    const timeout = new Promise<undefined>((done) => setTimeout(done, SHUTDOWN_TIMEOUT_MS));
    const results = await Promise.race([finished, timeout]);
    return !!results?.every(({ status }) => status === 'fulfilled');
};

/** Ends this run: a page begins anew, other hosts close the game. */
export const leave = async () => {
    await finish();
    location.reload();
};
