/** Maximum time to wait for the shutdown tasks. A device that can no longer write must not prevent a restart. */
const SHUTDOWN_TIMEOUT_MS = 5000;

const shutdownTasks = new Set<() => Promise<unknown>>();

/**
 * Adds a task that the game waits for before it ends, such as writing a save. The task must reject if data would be
 * lost.
 */
export const addShutdownTask = (task: () => Promise<unknown>) => void shutdownTasks.add(task);

/** Runs all shutdown tasks. Resolves with true if the game can end without losing data. */
export const finish = async () => {
    const finished = Promise.allSettled([...shutdownTasks].map((task) => task()));
    const timeout = new Promise<undefined>((done) => setTimeout(done, SHUTDOWN_TIMEOUT_MS));
    const results = await Promise.race([finished, timeout]);
    return !!results?.every(({ status }) => status === 'fulfilled');
};

/** Reloads the page. Hosts without a page close the game or ask the player to do so. */
export const leave = async () => {
    await finish();
    location.reload();
};
