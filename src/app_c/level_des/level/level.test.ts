import { popNew } from 'app_a/util/open';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';
import { getRealNode } from 'zu_gui/widget/real_node';
import { define } from 'zu_gui/widget/stage.fixture';
import { Widget } from 'zu_gui/widget/widget';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));

const BADGE = 'app_c-level_des-level-level';
const BOX = 'position: absolute; left: 0px; top: 0px; width: 500px; height: 500px';

class Page extends Widget {
    close() {
        this.painter!.removeNode(this.parentNode!);
    }
}

test('a double tap that closes a page does not reach the badge below, but a single tap does', async () => {
    const { stage } = await openScreenStage(BADGE);
    define('test-page', `<div style="${BOX}" on-tap="close"></div>`, { proto: Page });
    const { world } = await openSchool();
    world.single(NewBieStepStorC).isNewbie = false;
    const badge = getRealNode(stage.show(BADGE).tree)!;
    for (const [name, value] of BOX.split('; ').map((one) => one.split(': '))) {
        stage.document.applyStyle(badge.style, name, value);
    }
    let time = 10_000;
    vi.spyOn(performance, 'now').mockImplementation(() => time);
    const tap = (x: number, pause: number) => {
        time += pause;
        const event = { clientX: x, clientY: 40, pointerId: 1, isPrimary: true };
        stage.document.layout();
        stage.document.downFire(event);
        stage.document.upFire(event);
        return vi.mocked(popNew).mock.calls.splice(0).length;
    };
    const tapPage = (pause = 5000) => {
        stage.show('test-page');
        return tap(40, pause);
    };
    expect([tapPage(), tap(50, 250)]).toEqual([0, 0]);
    expect([tapPage(), tapPage(500), tap(50, 250)]).toEqual([0, 0, 0]);
    expect([tapPage(), tap(50, 450)]).toEqual([0, 1]);
    expect([tapPage(), tap(400, 250)]).toEqual([0, 1]);
    expect(tap(400, 5000)).toBe(1);
});
