/*
 * Binds both vibrations to the shared `never`, without any device call here.
 */
import { never } from '../silent';

export const vibrateShort = never;
export const vibrateLong = never;
