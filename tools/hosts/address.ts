/** A server's address as the game needs it, whose paths come right behind it. Nothing when the text is none. */
export const readAddress = (text: string) => /^(https?:\/\/[^/:?#]+(?::\d+)?(?:\/[^?#]*[^/?#])?)\/*$/.exec(text)?.[1];

/** Whether a device that is told this address looks for the server on itself. */
export const isOwnAddress = (address: string) => /^https?:\/\/(localhost|127\.|0\.0\.0\.0)/.test(address);
