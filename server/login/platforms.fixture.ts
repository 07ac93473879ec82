import { OneTimeCodes } from './one_time_codes';
import type { VerifyProof } from './platforms';

const CODE_LIFETIME_MS = 300000;

/**
 * Replaces the login platforms in tests: a login returns a code, which the login service exchanges for the user's name.
 */
export class StandInPlatforms {
    private readonly logins: OneTimeCodes<{ platform: string; clientId: string; user: string }>;

    constructor(now: () => number = Date.now) {
        this.logins = new OneTimeCodes(CODE_LIFETIME_MS, now);
    }

    logIn(platform: string, clientId: string, user: string): string {
        return this.logins.issue({ platform, clientId, user });
    }

    readonly ask: VerifyProof = (platform, clientId, proof) => {
        const login = this.logins.consume(codeIn(proof));
        return login?.platform === platform && login.clientId === clientId ? login.user : undefined;
    };
}

/** Returns the code from a proof. Depending on the platform, the proof is the code or a JSON record with it. */
const codeIn = (proof: string): string => /"access_token":"(\w+)"/.exec(proof)?.[1] ?? proof;
