import { reportFailure } from './failure';

/** What is called by name: it lies above its callers, or draws what a school without a screen only counts. */
interface Modules {
    'zu_common/control_panel/babylon_control_panel/main': typeof import('zu_common/control_panel/babylon_control_panel/main');
    'zu_common/control_panel/index': typeof import('zu_common/control_panel/index');
    'zu_common/control_panel/main': typeof import('zu_common/control_panel/main');
    'zu_common/mix_render/mix_gui_babylon': typeof import('zu_common/mix_render/mix_gui_babylon');
    'zu_common/util/env': typeof import('zu_common/util/env');
    'zu_gui/main': typeof import('zu_gui/main');
    'app_a/util/open': typeof import('app_a/util/open');
    'app_b/utils/dev_sights': typeof import('app_b/utils/dev_sights');
    'app_c/ecs/system/stopclass_show_sys': typeof import('app_c/ecs/system/stopclass_show_sys');
    'app_c/gold/gold_tips_manage': typeof import('app_c/gold/gold_tips_manage');
    'app_c/newbie/client/dialogues_sys/dialogues_util': typeof import('app_c/newbie/client/dialogues_sys/dialogues_util');
    'app_c/newbie/client/dialogues_sys/keeper': typeof import('app_c/newbie/client/dialogues_sys/keeper');
    'app_c/newbie/client/dialogues_sys/recovery_newbie': typeof import('app_c/newbie/client/dialogues_sys/recovery_newbie');
    'app_c/newbie/client/newbie_mask/newbie_mask': typeof import('app_c/newbie/client/newbie_mask/newbie_mask');
    'app_c/newbie/client/newbie_story/newbie_story': typeof import('app_c/newbie/client/newbie_story/newbie_story');
    'app_c/recruit/staff': typeof import('app_c/recruit/staff');
    'app_c/statistics/figures': typeof import('app_c/statistics/figures');
    'app_c/student_info/knowledge/knowledge': typeof import('app_c/student_info/knowledge/knowledge');
}

const self = 'zu_utils/util/reach';
const isThere = (name: string) => globalThis._$zu?._modules.get(name)?.isDef;

/**
 * The exports of a module that the caller may not import, found when they are needed. A school without a screen has
 * none of them; where the game itself was loaded, one that is missing is a failure.
 */
export function reach<Name extends keyof Modules>(name: Name): Modules[Name] | undefined {
    if (!isThere(name) && !isThere(self)) return undefined;
    try {
        return _$zu.require(name) as Modules[Name];
    } catch (error) {
        reportFailure(name, error);
        return undefined;
    }
}
