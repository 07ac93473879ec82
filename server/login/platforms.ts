import { LoginType } from 'zu_common/sso/sso_client';

/** Platforms by their paths: the kind of account that each vouches for. */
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

/** Asks a platform who has logged in there; nothing when it doesn't know the proof, or gave it to another game. */
export type AskPlatform = (platform: string, clientId: string, proof: string) => string | undefined;
