import { Root as Screens } from 'zu_gui/root/root';
import { Forelet } from 'zu_gui/widget/forelet';

export const forelet = new Forelet();

/** Holds all screens of the game, in the groups of its template. */
export class Root extends Screens {}
