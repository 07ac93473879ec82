/** What "try again" does: a page begins anew, and with it all that may have gone wrong. */
export const tryAgain = (_repeat: () => unknown) => location.reload();
