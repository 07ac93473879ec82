import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';

export interface Token {
    uuid: string;
    overtime: number;
    sign: string;
}

const TOKEN_LIFETIME_MS = 7 * 24 * 3600 * 1000;

/** Whether `signature`, in DER and hexadecimal, is valid for `text` and `publicKey`. */
export const isSignedBy = (publicKey: string, text: string, signature: string): boolean => {
    try {
        const digest = sha256(utf8ToBytes(text));
        return secp256k1.verify(hexToBytes(signature), digest, hexToBytes(publicKey), {
            prehash: false,
            format: 'der',
        });
    } catch {
        return false;
    }
};

export const isPublicKey = (text: string): boolean => {
    if (!/^04[0-9a-f]{128}$/.test(text)) return false;
    try {
        secp256k1.Point.fromHex(text).assertValidity();
        return true;
    } catch {
        return false;
    }
};

/** Issues tokens that are signed with the server's secret, and verifies the signatures. */
export class Tokens {
    constructor(private readonly secret: string) {}

    static newSecret(): string {
        return randomBytes(32).toString('hex');
    }

    issue(uuid: string, publicKey: string, now: number): Token {
        const overtime = now + TOKEN_LIFETIME_MS;
        return { uuid, overtime, sign: this.signatureOf(uuid, overtime, publicKey) };
    }

    isAuthentic(token: Token, publicKey: string): boolean {
        const right = Buffer.from(this.signatureOf(token.uuid, token.overtime, publicKey));
        const given = Buffer.from(String(token.sign));
        return right.length === given.length && timingSafeEqual(right, given);
    }

    private signatureOf(uuid: string, overtime: number, publicKey: string): string {
        return createHmac('sha256', this.secret)
            .update(JSON.stringify([uuid, overtime, publicKey]))
            .digest('hex');
    }
}
