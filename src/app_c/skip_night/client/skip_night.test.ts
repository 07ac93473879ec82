import { ClientDate } from 'app_a/util/client_date';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';
import type { SkipNight } from './skip_night';

vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));

const COUNTDOWN = 'app_c-skip_night-client-skip_night';

test.each([
    [675, '00:06'],
    [100, '00:01'],
])('counts down the rest of a night that is skipped at second %i', async (timeline, first) => {
    await openSchool();
    const { show, texts } = await openScreenStage(COUNTDOWN);
    const now = vi.spyOn(ClientDate, 'now').mockReturnValue(1_000_000);
    const countdown = show(COUNTDOWN, { timeline }) as SkipNight;
    countdown.setTime();
    expect(texts(countdown)).toContain(first);
    for (const later of [6000, 60_000]) {
        now.mockReturnValue(1_000_000 + later);
        countdown.setTime();
        expect(texts(countdown)).toContain('00:00');
    }
});
