import { save_con } from 'app_a/cmd/data_con';
import { openWidgetAnim } from 'app_a/util/public.wcss';
import type { library_booksCfg } from 'app_b/cfg/library_books/library.struct';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { UnlockBookCmd } from 'app_b/ecs/component/school_cmd_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { REGISTER_KEY } from 'app_b/widget/utils/page_con';
import { Register } from 'app_b/widget/utils/page_register';
import { isLedToLibrary } from 'app_c/decoration/guides';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { Forelet } from 'zu_gui/widget/forelet';
import { isShelfBuilt, pictureOf } from '../shelf';

const SHELF = 1;
const WAYS: Record<number, string> = { [SHELF]: '解锁书架', 2: '外出学习获得', 3: '竞赛获得' };
const LIBRARY_TALKS = 4;

interface Props {
    val: library_booksCfg;
    /** Whether the school has the book already. */
    islock: boolean;
    /** Whether the shelf of the book is built. */
    isLockBook: boolean;
    /** Whether the guide points at the button. */
    newbiePointer: boolean;
}

export const libraryDetailForelet = new Forelet();

/** Details of a book, with a button to collect it. */
export class LibraryDetail extends PopUp<Props> {
    override create() {
        super.create();
        const { unlockList } = save_con.world.single(DecorationStoreC).info;
        this.props.isLockBook = isShelfBuilt(this.props.val, unlockList);
        Register.add(REGISTER_KEY.book_detail_pointer, () => this.point(true), this);
        Register.add(REGISTER_KEY.close_book_detail, () => this.closePage(), this);
        if (!isLedToLibrary()) return;
        const talk = setTimeout(() => startDialog(TidGroup.library5, LIBRARY_TALKS), 500);
        this.atEnd(() => clearTimeout(talk));
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnim(this.panel);
    }

    get picture() {
        return pictureOf(this.props.val);
    }

    get condition() {
        const { open_way, shelf_level } = this.props.val;
        const [way] = open_way;
        if (!way) return '不可收集';
        return way === SHELF ? `${WAYS[way]}${shelf_level}` : WAYS[way];
    }

    collect() {
        if (this.isClosing) return;
        const { val } = this.props;
        save_con.world.single(UnlockBookCmd).info = {
            unlockBookId: val.id,
            unlockBookMoney: isLedToLibrary() ? 0 : val.collect_price,
            name: val.name,
        };
        this.point(false);
        this.shrinkAway();
    }

    closePage() {
        if (!isLedToLibrary()) this.shrinkAway();
    }

    private point(on: boolean) {
        this.props.newbiePointer = on;
        this.paint();
    }
}
