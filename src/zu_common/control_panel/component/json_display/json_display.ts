import { Display } from '../display';

/** Shows each key and each value of an entry's data on its own line. */
export class JSONDisplay extends Display {}
