import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { NpcType } from 'app_b/constant/npc_con';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    starlevel: number;
    image: string;
    name: string;
    type: number;
    level?: number;
    subject?: string;
    isMaster?: boolean;
    classIdx?: string;
}

export const NpcCardForelet = new Forelet();

/** Card of an employee. For teachers, it also shows the level. */
export class NpcItem extends WidgetWithDefaults<Props> {
    get isTeacher() {
        return this.props.type === NpcType.tea;
    }
}
