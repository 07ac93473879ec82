import { FontSource, makeFace, withTimeout } from './font_source';

/** A font from a URL, registered for the whole page. */
export class ZuFont extends FontSource {
    protected load(url: string, family: string) {
        const face = makeFace(url, family);
        document.fonts.add(face);
        const loading = face.load().catch((reason) => {
            document.fonts.delete(face);
            throw reason;
        });
        return withTimeout(loading, 'loadFont failed: wait long time');
    }
}
