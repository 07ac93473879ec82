import { headerOf } from './batch';

/** Returns the expected response to a batch request. */
export const pack = (files: { path: string; content: Buffer }[]) =>
    Buffer.concat(files.flatMap(({ path, content }) => [headerOf(path, content.length), content]));
