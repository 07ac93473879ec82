import { FontSource, makeFace, withTimeout } from './font_source';

/** A font from a URL. The runtime registers it when it is loaded. */
export class ZuFont extends FontSource {
    protected load(url: string, family: string) {
        return withTimeout(makeFace(url, family).load(), new Error('load font timeout'));
    }
}
