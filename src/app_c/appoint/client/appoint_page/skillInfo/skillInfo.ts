import { Widget } from 'zu_gui/widget/widget';

/** Explains the skill of a class master. */
export class SkillInfoPage extends Widget<{ skillName: string; skillDes: string }> {}
