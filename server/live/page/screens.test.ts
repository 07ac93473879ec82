/*
 * Checks how runsOnCreate follows calls from the creation methods through the source text of a
 * small class, whose methods never run.
 */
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
        // Here no parenthesis follows the name hear, so the search for own calls doesn't pick it
        // up.
        addEventListener('message', this.hear);
    }
    hear() {}
    click() {
        this.answer();
    }
    answer() {}
}

it('distinguishes the functions that run while a widget is created from event handlers', () => {
    const { prototype } = Page;
    const onCreate = [prototype.create, prototype.read, prototype.count, prototype.firstPaint];
    expect(onCreate.map((code) => runsOnCreate(Page, code))).toEqual([true, true, true, true]);
    const later = [prototype.hear, prototype.click, prototype.answer];
    expect(later.map((code) => runsOnCreate(Page, code))).toEqual([false, false, false]);
});
