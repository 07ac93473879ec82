/** What "try again" does: without a page nothing can begin anew, but what has failed can be done once more. */
export const tryAgain = (repeat: () => unknown) => void repeat();
