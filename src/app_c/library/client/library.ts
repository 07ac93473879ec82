import { save_con } from 'app_a/cmd/data_con';
import { register } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { openWidgetAnim } from 'app_a/util/public.wcss';
import type { library_booksCfg } from 'app_b/cfg/library_books/library.struct';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { LibraryBooksStorC } from 'app_b/ecs/component/class_store_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { initLibraryBooks } from 'app_b/ecs/utils/cfg_tool';
import { REGISTER_KEY } from 'app_b/widget/utils/page_con';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { Register } from 'app_b/widget/utils/page_register';
import { isLedToLibrary } from 'app_c/decoration/guides';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { inLines } from 'app_c/widget/tool/lines';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { Forelet } from 'zu_gui/widget/forelet';
import { isShelfBuilt, onShelves, pictureOf } from './shelf';

const NAME = 'app_c-library-client-library';
const BOOKS_PER_BOARD = 3;
const MAX_NAME_LENGTH = 6;
const LIBRARY_TALKS = 4;

interface Props {
    orderBookList: library_booksCfg[];
    /** Ids of the collected books. */
    unlockBookList: readonly number[];
    /** Whether the guide points at the first book. */
    newbiePointer: boolean;
}

export const libraryForelet = new Forelet();

/** Shows all books that the school can collect. */
export class Library extends PopUp<Props> {
    override create() {
        super.create();
        const orderBookList = onShelves(initLibraryBooks().values());
        this.props = { orderBookList, unlockBookList: [], newbiePointer: false };
        this.readBooks();
        PageManage.addPage(NAME, libraryForelet, this);
        PageManage.setBlockPage(NAME);
        register('updateUnlockBooks', () => this.refresh(), this);
        Register.add(REGISTER_KEY.book_pointer, () => this.point(true), this);
        Register.add(REGISTER_KEY.close_book, () => this.shrinkAway(), this);
        if (!isLedToLibrary()) return;
        const talk = setTimeout(() => startDialog(TidGroup.library4, LIBRARY_TALKS), 1000);
        this.atEnd(() => clearTimeout(talk));
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnim(this.panel);
    }

    get collected() {
        return `${this.props.unlockBookList.length}/${this.props.orderBookList.length}`;
    }

    /** The books as they are shown, three on each board. */
    get boards() {
        const { unlockList } = save_con.world.single(DecorationStoreC).info;
        const { orderBookList, unlockBookList } = this.props;
        const books = orderBookList.map((book, index) => ({
            index,
            picture: pictureOf(book),
            name: book.name.length > MAX_NAME_LENGTH ? `${book.name.slice(0, MAX_NAME_LENGTH)}...` : book.name,
            isCollected: unlockBookList.includes(book.id),
            isOpen: isShelfBuilt(book, unlockList),
            price: book.collect_price || '免费',
        }));
        return inLines(books, BOOKS_PER_BOARD);
    }

    openBook(index: number) {
        if (isLedToLibrary()) {
            if (index !== 0) return;
            this.point(false);
        }
        const val = this.props.orderBookList[index];
        const islock = this.props.unlockBookList.includes(val.id);
        popNew('app_c-library-client-library_detail-library_detail', { val, islock });
    }

    closePage() {
        if (!isLedToLibrary()) this.shrinkAway();
    }

    private readBooks() {
        this.props.unlockBookList = [...save_con.world.single(LibraryBooksStorC).getBooks()];
    }

    private refresh() {
        this.readBooks();
        this.paint();
    }

    private point(on: boolean) {
        this.props.newbiePointer = on;
        this.paint();
    }
}
