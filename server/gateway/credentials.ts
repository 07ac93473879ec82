import { type AuthRecord, jsonUriSort } from 'zu_common/sso/sso_client';
import { isSignedBy, type Tokens } from '../login/tokens';

const CLOCK_TOLERANCE = 60000;

/** Whether the record is signed by the holder of a token of ours, whenever that was. */
export const isSound = (tokens: Tokens, auth: AuthRecord): boolean => {
    const { token, timestamp, app, sign } = auth;
    const { uuid, overtime, pk, sign: serSign } = token ?? {};
    if (!uuid || !overtime || !pk || !serSign) return false;
    return (
        tokens.isOurs({ uuid, overtime, sign: serSign }, pk) && isSignedBy(pk, jsonUriSort({ timestamp, app }), sign)
    );
};

/** Lets each signed record in once, and only while it is fresh. */
export class Credentials {
    private readonly used = new Map<string, number>();

    constructor(
        private readonly tokens: Tokens,
        private readonly now: () => number = Date.now,
    ) {}

    /** The account behind an MQTT password; nothing when it proves none. */
    accountOf(password: string): string | undefined {
        const auth = parse(password);
        const now = this.now();
        if (!auth || Math.abs(auth.timestamp - now) > CLOCK_TOLERANCE) return undefined;
        if (!isSound(this.tokens, auth) || auth.token.overtime! < now) return undefined;
        return this.isFirstUse(`${auth.token.pk}@${auth.timestamp}`, now) ? auth.token.uuid : undefined;
    }

    private isFirstUse(key: string, now: number): boolean {
        for (const [old, until] of this.used) {
            if (until > now) break;
            this.used.delete(old);
        }
        if (this.used.has(key)) return false;
        // A record may be dated ahead by the tolerance and stays fresh as long again.
        this.used.set(key, now + 2 * CLOCK_TOLERANCE);
        return true;
    }
}

const parse = (text: string): AuthRecord | undefined => {
    try {
        const auth = JSON.parse(text);
        return typeof auth?.timestamp === 'number' ? auth : undefined;
    } catch {
        return undefined;
    }
};
