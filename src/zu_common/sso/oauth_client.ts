import { ZUSYS } from 'zu_sys/index';
import { LoginType, SsoClient } from './sso_client';

/** Response of the login service to a platform's proof of login: the account, and a one-time code to set its key. */
interface Exchange {
    return_code: string;
    id: string;
    session: string;
}

const TIMEOUT_MS = 3000;

/** Returns a function that signs in with a platform's proof of login. */
const exchange =
    (platform: string, kind: LoginType, ...names: [string, string]) =>
    async (client: SsoClient, ...values: [string, string]): Promise<void> => {
        const query = { [names[0]]: values[0], [names[1]]: values[1] };
        const text = await ZUSYS.HTTP.get(`${client.url}/oauth/${platform}`, null, query, 'text', TIMEOUT_MS);
        const answer: Exchange | null = JSON.parse(text as string);
        if (answer?.return_code !== '0') throw new Error(answer?.return_code);
        await client.getRandom(kind, answer.id);
        await client.resetPk(kind, answer.id, answer.session);
    };

const byCode = (platform: string, kind: LoginType) => exchange(platform, kind, 'clientId', 'code');

/** Signs in players with their accounts on other platforms. Each method stores the account in its first argument. */
export class OAuthClient extends SsoClient {
    static steamLogin = byCode('steam', LoginType.STEAM);
    static wxLogin = byCode('wx', LoginType.WX);
    static qqLogin = byCode('qq', LoginType.QQ);
    static wbLogin = byCode('wb', LoginType.WB);
    static appleLogin = exchange('apple', LoginType.APPLE, 'identityToken', 'fullName');
    static quickLogin = byCode('quicksdk', LoginType.QUICKSDK);
    static qarnelLogin = byCode('qarnel', LoginType.QARNEL);
    static mengYouLogin = byCode('mengyou', LoginType.MENG_YOU);
    static xianDouLogin = byCode('xiandou', LoginType.XIAN_DOU);
    static aiWanLogin = byCode('aiwan', LoginType.AI_WAN);
}
