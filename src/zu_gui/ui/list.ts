import { Progressive as Quiet } from './progressive/progressive';

/** Like the list in "progressive", but logs its scroll position. */
export class Progressive extends Quiet {
    protected override onScrolled(scroll: number, length: number, contentLength: number) {
        console.log('scroll==========', scroll, length, contentLength);
    }
}
