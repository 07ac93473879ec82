import { transformSync } from 'esbuild';
import { hashOf } from './maker';
import { filesBelow, readOnce } from './sources';

const codeOf = readOnce((content) => transformSync(content, { loader: 'ts', minify: true }).code);

/**
 * Returns a hash of all record formats: the minified code of their files, so comments and layout don't change it.
 * Sorted by code, since the order of paths depends on the system.
 */
export const hashOfRecordFormats = () =>
    hashOf(
        filesBelow('src')
            .filter((file) => file.endsWith('.struct.ts'))
            .map(codeOf)
            .sort()
            .join(),
    );
