import { transformSync } from 'esbuild';
import { hashOf } from './maker';
import { filesBelow, readOnce } from './sources';

const codeOf = readOnce((content) => transformSync(content, { loader: 'ts', minify: true }).code);

/** Returns a hash of all record formats. Comments, layout and file names don't change it. */
export const hashOfRecordFormats = () =>
    hashOf(
        filesBelow('src')
            .filter((file) => file.endsWith('.struct.ts'))
            .map(codeOf)
            .sort()
            .join(),
    );
