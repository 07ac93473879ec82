import { WidgetWithDefaults } from 'app_a/widget/with_defaults';

const FLASH_MS = 500;

interface Props {
    image: string;
    name: string;
    /** Number of stars. */
    level?: number;
    pay?: number;
    isBook?: boolean;
    /** The light grows first, and then turns slowly. */
    lightAnim: 'show' | 'rotate';
}

/** Celebrates a new employee, or a new book in the library. */
export class ShowRecruit extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        this.props.lightAnim = 'show';
        const timer = setTimeout(() => {
            this.props.lightAnim = 'rotate';
            this.paint();
        }, FLASH_MS);
        this.atEnd(() => clearTimeout(timer));
    }

    closePage() {
        this.ok?.();
    }
}
