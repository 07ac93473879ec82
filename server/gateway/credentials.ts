import { createHash } from 'node:crypto';
import { type AuthRecord, jsonUriSort } from 'zu_common/sso/sso_client';
import type { Roles } from '../game/roles';
import { isSignedBy, type Tokens } from '../login/tokens';
import type { UsedNames } from '../records';

const CLOCK_TOLERANCE_MS = 60000;

/** An `AuthRecord` whose fields are all present and of the right type. */
type CompleteRecord = AuthRecord & { token: Required<AuthRecord['token']> };

const isComplete = (auth: Partial<AuthRecord> | null): auth is CompleteRecord => {
    const { token, timestamp, app, sign } = auth ?? {};
    const { uuid, overtime, pk, sign: tokenSign } = token ?? {};
    return (
        [timestamp, overtime].every((time) => Number.isSafeInteger(time)) &&
        [uuid, pk, tokenSign, app, sign].every((text) => typeof text === 'string')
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

/** Checks the signed records that clients send as passwords. Each is accepted once, and only while it is fresh. */
export class Credentials {
    constructor(
        private readonly tokens: Tokens,
        private readonly roles: Roles,
        /** Sign-ins that were already used. Stored on disk, so that they can't be replayed after a restart. */
        private readonly used: UsedNames,
        private readonly now: () => number = Date.now,
    ) {}

    /** Returns the account that an MQTT password proves, or undefined if it proves none. */
    accountOf(password: string): string | undefined {
        const auth = this.read(password);
        if (!auth || !this.isFresh(auth)) return undefined;
        const { uuid } = auth.token;
        return this.roles.find(uuid)?.shown?.includes(auth.timestamp) || !this.use(auth) ? undefined : uuid;
    }

    /** Parses a record and verifies its signatures, but not its age. */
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

    /** Returns false if the record has been used before. */
    private use({ timestamp, token }: CompleteRecord): boolean {
        const name = createHash('sha256').update(`${token.pk}@${timestamp}`).digest('hex');
        return this.used.add(name, Math.min(timestamp + CLOCK_TOLERANCE_MS, token.overtime), this.now());
    }
}
