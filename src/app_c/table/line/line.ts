import { WidgetWithDefaults } from 'app_a/widget/with_defaults';

interface Props {
    width?: number;
    height?: number;
    top?: number;
    left?: number;
    color?: string;
}

/** A line of a table. Sizes and positions that are missing or 0 become 1px. */
export class Line extends WidgetWithDefaults<Props> {}
