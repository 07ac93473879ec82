import { OneTimeCodes } from './one_time_codes';
import type { AskPlatform } from './platforms';

const CODE_LIFETIME_MS = 300000;

/** Stands in for the platforms where there are none: a login there gives a code, and the service asks what it is worth. */
export class StandInPlatforms {
    private readonly logins: OneTimeCodes<{ platform: string; clientId: string; user: string }>;

    constructor(now: () => number = Date.now) {
        this.logins = new OneTimeCodes(CODE_LIFETIME_MS, now);
    }

    logIn(platform: string, clientId: string, user: string): string {
        return this.logins.issue({ platform, clientId, user });
    }

    readonly ask: AskPlatform = (platform, clientId, proof) => {
        const login = this.logins.consume(codeIn(proof));
        return login?.platform === platform && login.clientId === clientId ? login.user : undefined;
    };
}

/** Some platforms give their code alone, others within a record. */
const codeIn = (proof: string): string => /"access_token":"(\w+)"/.exec(proof)?.[1] ?? proof;
