import { randomInt } from 'node:crypto';
import { RecordFolder } from '../records';

const MAX_ROLE_ID = 2 ** 31;
/**
 * Maximum number of sign-ins that are remembered per role. Those of a device whose clock is ahead only become valid
 * later, and could be replayed then if they were forgotten.
 */
const MAX_SHOWN = 32;

export interface Role {
    rid: number;
    account: string;
    loginTime: number;
    offlineTime: number;
    guideId: number;
    ads: Record<string, { success: number; fail: number }>;
    /**
     * Timestamps of the signed records that `login` calls contained, the latest call first. These records can no longer
     * open a connection.
     */
    shown?: number[];
}

/** The players' roles, by the id of their account. */
export class Roles {
    private readonly records: RecordFolder<Role>;

    constructor(folder: string) {
        this.records = new RecordFolder(folder);
    }

    /** Returns undefined for an account that hasn't played yet. */
    find(uuid: string): Role | undefined {
        return this.records.read(uuid);
    }

    /** Returns the role of an account, and creates it on first use. */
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

    /**
     * Resolves once the latest changes are on disk, and rejects if they couldn't be written. Must be called right after
     * a change.
     */
    saved(): Promise<void> {
        return this.records.saved();
    }
}
