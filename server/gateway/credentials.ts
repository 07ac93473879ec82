import { createHash } from 'node:crypto';
import { type AuthRecord, jsonUriSort } from 'zu_common/sso/sso_client';
import type { Roles } from '../game/roles';
import { isSignedBy, type Tokens } from '../login/tokens';
import type { UsedNames } from '../records';

const CLOCK_TOLERANCE_MS = 60000;

/** A record whose every field is there and of its kind. */
type CompleteRecord = AuthRecord & { token: Required<AuthRecord['token']> };

const isComplete = (auth: Partial<AuthRecord> | null): auth is CompleteRecord => {
    const { token, timestamp, app, sign } = auth ?? {};
    const { uuid, overtime, pk, sign: seal } = token ?? {};
    return (
        [timestamp, overtime].every((time) => Number.isSafeInteger(time)) &&
        [uuid, pk, seal, app, sign].every((text) => typeof text === 'string')
    );
};

const parse = (text: string): CompleteRecord | undefined => {
    try {
        const auth = JSON.parse(text);
        return isComplete(auth) ? auth : undefined;
    } catch {
        return undefined;
    }
};

/** Lets each signed record in once, and only while it is fresh. */
export class Credentials {
    constructor(
        private readonly tokens: Tokens,
        private readonly roles: Roles,
        /** Kept over restarts: what was used before one is no less used after it. */
        private readonly used: UsedNames,
        private readonly now: () => number = Date.now,
    ) {}

    /** The account behind an MQTT password; nothing when it proves none. */
    accountOf(password: string): string | undefined {
        const auth = this.read(password);
        if (!auth || !this.isFresh(auth)) return undefined;
        const { uuid } = auth.token;
        return this.roles.find(uuid)?.shown?.includes(auth.timestamp) || !this.use(auth) ? undefined : uuid;
    }

    /** A record that the owner of its account has signed, whenever that was. */
    read(text: string): CompleteRecord | undefined {
        const auth = parse(text);
        if (!auth) return undefined;
        const { token, timestamp, app, sign } = auth;
        const isSound =
            this.tokens.isAuthentic(token, token.pk) && isSignedBy(token.pk, jsonUriSort({ timestamp, app }), sign);
        return isSound ? auth : undefined;
    }

    private isFresh({ timestamp, token }: CompleteRecord): boolean {
        const now = this.now();
        return Math.abs(timestamp - now) <= CLOCK_TOLERANCE_MS && token.overtime >= now;
    }

    /** False when it has been used before. */
    private use({ timestamp, token }: CompleteRecord): boolean {
        const name = createHash('sha256').update(`${token.pk}@${timestamp}`).digest('hex');
        return this.used.add(name, Math.min(timestamp + CLOCK_TOLERANCE_MS, token.overtime), this.now());
    }
}
