import { WidgetWithDefaults } from 'app_a/widget/with_defaults';

/** Badge which shows that there is something to do, or with `task`, that a task is completed. */
export class RedDot extends WidgetWithDefaults<{ task?: boolean }> {}
