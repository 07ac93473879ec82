import type { Forelet } from 'zu_gui/widget/forelet';
import type { Widget } from 'zu_gui/widget/widget';

interface Page {
    forelet: Forelet;
    widget: Widget;
    widname: string;
}

const pages = new Map<string, Page>();
/** Names of the pages that block the player's input to the school. */
const blocking = new Set<string>();

/** Open pages by the names of their screens. */
export const PageManage = {
    /** Adds a page. When its widget closes, the page is removed and no longer blocks input to the school. */
    addPage(widname: string, forelet: Forelet, widget: Widget) {
        pages.set(widname, { forelet, widget, widname });
        widget.atEnd(() => {
            const isReplaced = pages.has(widname) && pages.get(widname)?.widget !== widget;
            if (!isReplaced) PageManage.clear(widname);
        });
    },

    /** Returns the page's widget; null if the page isn't open, undefined if its forelet has no such widget. */
    getPage(name: string) {
        const page = pages.get(name);
        return page ? page.forelet.getWidget(name) : null;
    },

    closePage(name: string, method: string, widget?: Widget | null) {
        const page = (widget ?? PageManage.getPage(name)) as Record<string, () => void> | null | undefined;
        if (!page) return;
        page[method]();
        pages.delete(name);
    },

    setBlockPage(name: string) {
        blocking.add(name);
    },

    judgeBlock() {
        return blocking.size > 0;
    },

    closeBlock() {
        for (const name of blocking) {
            PageManage.closePage(name, 'closePage');
            blocking.delete(name);
        }
        return 0;
    },

    findAllPage() {
        return blocking;
    },

    clear(name: string) {
        pages.delete(name);
        blocking.delete(name);
    },
};
