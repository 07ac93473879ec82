import { randomInt } from 'node:crypto';
import { RecordFolder } from '../records';

const LAST_ID = 2 ** 31;

export interface Role {
    rid: number;
    account: string;
    loginTime: number;
    offlineTime: number;
    guideId: number;
    ads: Record<string, { success: number; fail: number }>;
}

/** The players' roles, by the id of their account. */
export class Roles {
    private readonly records: RecordFolder<Role>;

    constructor(folder: string) {
        this.records = new RecordFolder(folder);
    }

    has(uuid: string): boolean {
        return this.records.read(uuid) !== undefined;
    }

    /** The role of an account; its first question makes it. */
    of(uuid: string): Role {
        return this.records.readOrMake(uuid, () => ({
            rid: randomInt(1, LAST_ID),
            account: uuid,
            loginTime: 0,
            offlineTime: 0,
            guideId: 0,
            ads: {},
        }));
    }

    change(uuid: string, fields: Partial<Role>): Role {
        const role = { ...this.of(uuid), ...fields };
        this.records.write(uuid, role);
        return role;
    }
}
