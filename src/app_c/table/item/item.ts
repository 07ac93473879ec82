import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import type { ClassReport } from 'app_b/utils/exam_report';

/** Row of the exam report: the results of one class. */
export class Item extends WidgetWithDefaults<{ value: ClassReport }> {}
