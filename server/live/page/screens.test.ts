import { expect, it } from 'vitest';
import { runsOnCreate } from './screens';

class Page {
    create() {
        this.read();
    }
    read() {
        this.count();
    }
    count() {}
    firstPaint() {
        addEventListener('message', this.hear);
    }
    hear() {}
    click() {
        this.answer();
    }
    answer() {}
}

it('tells what a widget does when it is made from what waits for a tap', () => {
    const { prototype } = Page;
    const onCreate = [prototype.create, prototype.read, prototype.count, prototype.firstPaint];
    expect(onCreate.map((code) => runsOnCreate(Page, code))).toEqual([true, true, true, true]);
    const later = [prototype.hear, prototype.click, prototype.answer];
    expect(later.map((code) => runsOnCreate(Page, code))).toEqual([false, false, false]);
});
