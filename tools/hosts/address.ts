/** Returns a server's address without trailing slashes, or undefined if `text` is no address. */
export const readAddress = (text: string) => /^(https?:\/\/[^/:?#]+(?::\d+)?(?:\/[^?#]*[^/?#])?)\/*$/.exec(text)?.[1];

/** Whether an address points to the device that uses it. */
export const isOwnAddress = (address: string) => /^https?:\/\/(localhost|127\.|0\.0\.0\.0)/.test(address);
