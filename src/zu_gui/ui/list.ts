import { Progressive as Quiet } from './progressive/progressive';

/** The same list, telling how it is scrolled. */
export class Progressive extends Quiet {
    protected override onScrolled(scroll: number, length: number, contentLength: number) {
        console.log('scroll==========', scroll, length, contentLength);
    }
}
