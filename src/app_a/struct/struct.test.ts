import { readable } from 'app_a/cmd/readable.fixture';
import { expect, test } from 'vitest';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { CmdsList } from './db_role.struct';
import { LoginData, ProofreadResult, RoleInfo } from './login.struct';
import { SavedCards } from './save.struct';
import { AdInfo, AdResult, RoleAdDb, RoleDb, RoleGuideDb, RoleOnlineDb } from './sdb_role.struct';

/** Records that are exchanged with the server or saved. Their encodings contain the hash of the type's name. */
const records = {
    LoginData: new LoginData({ auth: 'signed', firstLogin: true }),
    ProofreadResult: new ProofreadResult({ clientTime: 1766700000000, serverTime: 1766700000250 }),
    RoleInfo: new RoleInfo({
        role: new RoleDb({ account: 'player', password: '', rid: 7 }),
        roleAd: new RoleAdDb({ rid: 7, watchInfo: new Map([['offline', new AdInfo({ success: 2, fail: 1 })]]) }),
        roleGuide: new RoleGuideDb({ rid: 7, guideId: 34 }),
        roleOnline: new RoleOnlineDb({ rid: 7, loginTime: 5, offlineTime: 6, accumulative: 1 }),
    }),
    AdResult: new AdResult({ adType: 'luck_draw', state: false }),
    CmdsList: new CmdsList({ saveTime: 1766700000000, saveFram: 20000, count: 1, data: new Uint8Array([0x25, 0x10]) }),
    emptyCmdsList: new CmdsList(),
    SavedCards: new SavedCards({ saveFram: 20000, data: new Uint8Array([0x10]) }),
};

test('records keep their names and bytes', async () => {
    const lines = Object.entries(records).map(([name, record]) => {
        const bytes = new BonBuffer().write(record).getBuffer();
        expect(new BonBuffer(bytes).read(), name).toEqual(record);
        return `${name}\n    ${readable(bytes)}`;
    });
    await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot('records.golden.txt');
});
