import type { AskPlatform } from './outside';
import { Vouchers } from './vouchers';

const CODE_LIVES = 300000;

/** Stands in for the platforms where there are none: a login there gives a code, and the service asks what it is worth. */
export class StandInPlatforms {
    private readonly logins: Vouchers<{ platform: string; clientId: string; user: string }>;

    constructor(now: () => number = Date.now) {
        this.logins = new Vouchers(CODE_LIVES, now);
    }

    logIn(platform: string, clientId: string, user: string): string {
        return this.logins.give({ platform, clientId, user });
    }

    readonly ask: AskPlatform = (platform, clientId, proof) => {
        const login = this.logins.take(codeIn(proof));
        return login?.platform === platform && login.clientId === clientId ? login.user : undefined;
    };
}

/** Some platforms give their code alone, others within a record. */
const codeIn = (proof: string): string => /"access_token":"(\w+)"/.exec(proof)?.[1] ?? proof;
