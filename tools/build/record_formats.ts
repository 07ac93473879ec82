import { join } from 'node:path/posix';
import { transformSync } from 'esbuild';
import { hashOf } from './maker';
import { filesBelow, readOnce } from './sources';

const codeOf = readOnce((content) => transformSync(content, { loader: 'ts', minify: true }).code);

/**
 * Returns a hash of the record formats: the `.struct.ts` files below `root`, and the modules from which they import
 * fields. Ignores comments and layout.
 */
export const hashOfRecordFormats = (root = 'src') => {
    const files = new Set(filesBelow(root).filter((file) => file.endsWith('.struct.ts')));
    // The loop also visits the files that it adds.
    for (const file of files) {
        for (const [, name] of codeOf(file)?.matchAll(/\bfrom"([^"]+)"/g) ?? []) {
            const module = name.startsWith('.') ? join(file, '..', name) : join(root, name);
            // Records import no fields from `zu_utils`, only functions and types for declaring them.
            if (!module.startsWith(`${root}/zu_utils/`)) files.add(`${module}.ts`);
        }
    }
    return hashOf([...files].map(codeOf).sort().join());
};
