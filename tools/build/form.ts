import { transformSync } from 'esbuild';
import { hashOf } from './maker';
import { filesBelow, readOnce } from './sources';

const codeOf = readOnce((content) => transformSync(content, { loader: 'ts', minify: true }).code);

/** Hash of the code of all records. Comments and layout don't change it. */
export const formOfRecords = () =>
    hashOf(
        filesBelow('src')
            .filter((file) => file.endsWith('.struct.ts'))
            .sort()
            .map(codeOf)
            .join(),
    );
