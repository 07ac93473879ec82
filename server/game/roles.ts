import { randomInt } from 'node:crypto';
import { RecordFolder } from '../records';

const MAX_ROLE_ID = 2 ** 31;
/** Each start of the game signs one, with a clock that may be hours ahead. */
const MAX_SHOWN = 32;

export interface Role {
    rid: number;
    account: string;
    loginTime: number;
    offlineTime: number;
    guideId: number;
    ads: Record<string, { success: number; fail: number }>;
    /** When the records were signed that its player has logged in with, the latest first. They open no line any more. */
    shown?: number[];
}

/** The players' roles, by the id of their account. */
export class Roles {
    private readonly records: RecordFolder<Role>;

    constructor(folder: string) {
        this.records = new RecordFolder(folder);
    }

    /** Nothing for who hasn't played yet. */
    find(uuid: string): Role | undefined {
        return this.records.read(uuid);
    }

    /** The role of an account; its first question makes it. */
    of(uuid: string): Role {
        return this.records.readOrMake(uuid, () => ({
            rid: randomInt(1, MAX_ROLE_ID),
            account: uuid,
            loginTime: 0,
            offlineTime: 0,
            guideId: 0,
            ads: {},
        }));
    }

    logIn(uuid: string, signed: number): Role {
        const others = (this.of(uuid).shown ?? []).filter((time) => time !== signed);
        return this.change(uuid, { loginTime: Date.now(), shown: [signed, ...others].slice(0, MAX_SHOWN) });
    }

    change(uuid: string, fields: Partial<Role>): Role {
        const role = { ...this.of(uuid), ...fields };
        this.records.write(uuid, role);
        return role;
    }

    /** Resolves when the disk has all that was changed until now. */
    saved(): Promise<void> {
        return this.records.saved();
    }
}
