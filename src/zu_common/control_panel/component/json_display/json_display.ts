import { Display } from '../display';

/** An entry's data, one line below the other. */
export class JSONDisplay extends Display {}
