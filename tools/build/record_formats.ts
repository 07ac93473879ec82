import { transformSync } from 'esbuild';
import { hashOf } from './maker';
import { filesBelow, readOnce } from './sources';

const codeOf = readOnce((content) => transformSync(content, { loader: 'ts', minify: true }).code);

/** Returns a hash of the `.struct.ts` files, which define the record formats. Ignores comments and layout. */
export const hashOfRecordFormats = () =>
    hashOf(
        filesBelow('src')
            .filter((file) => file.endsWith('.struct.ts'))
            .map(codeOf)
            .sort()
            .join(),
    );
