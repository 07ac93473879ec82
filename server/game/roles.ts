import { JsonFile } from '../json_file';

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
    private readonly file: JsonFile<{ last: number; roles: Record<string, Role> }>;

    constructor(path: string) {
        this.file = new JsonFile(path, { last: 0, roles: {} });
    }

    has(uuid: string): boolean {
        return Object.hasOwn(this.file.data.roles, uuid);
    }

    /** The role of an account; its first question makes it. */
    of(uuid: string): Role {
        const { data } = this.file;
        if (!this.has(uuid)) {
            const rid = ++data.last;
            data.roles[uuid] = { rid, account: uuid, loginTime: 0, offlineTime: 0, guideId: 0, ads: {} };
            this.file.save();
        }
        return data.roles[uuid];
    }

    change(uuid: string, fields: Partial<Role>): Role {
        const role = Object.assign(this.of(uuid), fields);
        this.file.save();
        return role;
    }
}
