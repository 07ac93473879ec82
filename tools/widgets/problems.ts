import { SourceError } from 'zu_gui/compile/sections';

export interface Problem {
    file: string;
    /** Counted from 1. */
    line: number;
    message: string;
}

/** The mistakes found in the sources, each with its place. */
export class Problems {
    list: Problem[] = [];

    add(file: string, line: number, message: string) {
        this.list.push({ file, line: line + 1, message });
    }

    /** Returns the result of `work`. If it throws a `SourceError`, reports that and returns undefined. */
    guard<T>(file: string, work: () => T): T | undefined {
        try {
            return work();
        } catch (error) {
            if (!(error instanceof SourceError)) throw error;
            this.add(file, error.line, error.message);
            return undefined;
        }
    }
}

export const describe = ({ file, line, message }: Problem) => `${file}:${line}: ${message}`;
