import { LoginType } from 'zu_common/sso/sso_client';

/** Kind of account by the platform's name in the request path. */
export const platformKinds: Record<string, string> = {
    steam: LoginType.STEAM,
    wx: LoginType.WX,
    qq: LoginType.QQ,
    wb: LoginType.WB,
    apple: LoginType.APPLE,
    quicksdk: LoginType.QUICKSDK,
    qarnel: LoginType.QARNEL,
    mengyou: LoginType.MENG_YOU,
    xiandou: LoginType.XIAN_DOU,
    aiwan: LoginType.AI_WAN,
};

/**
 * Returns the user that a platform names for a proof of login, or undefined if it doesn't know the proof or gave it to
 * another game.
 */
export type VerifyProof = (platform: string, clientId: string, proof: string) => string | undefined;
