import { FontSource, makeFace, withTimeout } from './font_source';

/** A font from an address. The runtime knows it as soon as it is loaded. */
export class ZuFont extends FontSource {
    protected load(url: string, family: string) {
        return withTimeout(makeFace(url, family).load(), new Error('load font timeout'));
    }
}
