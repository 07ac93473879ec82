import { ListenerList } from 'zu_utils/util/event';

export type Key = number | string;

/** A record of a table. Writing the value null removes it. */
export interface Item {
    ware?: string;
    tab: string;
    key: Key;
    // biome-ignore lint/suspicious/noExplicitAny: a table can contain records of any type
    value?: any;
}

export enum DBErrorType {
    NOT_TABLE = 0,
    PREPARE = 1,
    START = 2,
    DB_CONNECT = 3,
    ILLEGAL_WRITE = 4,
}

export class DBError extends Error {
    constructor(
        message: string,
        public type: DBErrorType,
        public info: string | null = '',
    ) {
        super(message);
    }
}

/** Base class of databases. */
export class DB {
    listeners = new ListenerList<unknown>();

    open() {}

    close() {}

    clone(): DB | null {
        return null;
    }
}

/** A connection to a database. */
export class Session {
    open(_db: DB): DBError | undefined {
        return undefined;
    }

    close(): DBError | undefined {
        return undefined;
    }
}
