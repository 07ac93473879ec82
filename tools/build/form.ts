import { readFileSync } from 'node:fs';
import { transformSync } from 'esbuild';
import { hashOf } from './maker';
import { filesBelow } from './sources';

const codeOf = (file: string) => transformSync(readFileSync(file, 'utf8'), { loader: 'ts', minify: true }).code;

/** Hash of the code of all records. Comments and layout don't change it. */
export const formOfRecords = () =>
    hashOf(
        filesBelow('src')
            .filter((file) => file.endsWith('.struct.ts'))
            .sort()
            .map(codeOf)
            .join(),
    );
