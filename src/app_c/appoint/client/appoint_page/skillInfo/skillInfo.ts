import { Widget } from 'zu_gui/widget/widget';

/** Tells what the skill of a class master does. */
export class SkillInfoPage extends Widget<{ skillName: string; skillDes: string }> {}
