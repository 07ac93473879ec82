import type { KeyFrames } from 'zu_gui/engine/animation_tools';
import type { Document } from 'zu_gui/engine/document';
import { Widget, type WidgetEntry } from 'zu_gui/widget/widget';
import { reportFailure } from 'zu_utils/util/failure';
import { type Img, type ImgMapConfig, type ImgProps, readImageProps } from './imgmap';
import { loadThumb, restore, swap } from './thumbs';

const MODULE = 'zu_gui/ui/imgmap_old';

type OldImg = Img & { widget?: string; name?: string };
type OldSheet = ImgMapConfig['groups'][number] & { thumbnailPath?: string };
type OldConfig = Omit<ImgMapConfig, 'imgs' | 'groups'> & {
    imgs: Record<string, OldImg>;
    groups: OldSheet[];
    thumbnailZoom?: number;
    thumbnailMaxLimit?: number;
};

/** Handles of the loaded thumbnails, by path. */
const thumbnailReady = new Map<string, number>();

/** "psd/a.png" has the thumbnail "psd/a.thumb.png". */
const thumbOf = (path: string) => path.replace('.', '.thumb.');

/** Shows images of older atlases, whose thumbnails have the same layout as the sheets. */
export class ImgMap extends Widget<ImgProps, string | undefined> {
    static vdocument?: Document;

    static override register(entry: WidgetEntry) {
        const { groups, thumbnailZoom: zoom, thumbnailMaxLimit: limit = 0 } = (entry.config?.value ?? {}) as OldConfig;
        if (!zoom || !ImgMap.vdocument) return;
        for (const sheet of groups.filter(({ w, h }) => w * zoom >= limit && h * zoom >= limit)) {
            const path = thumbOf(sheet.path);
            sheet.thumbnailPath = path;
            loadThumb(ImgMap.vdocument, path).then(
                (handle) => thumbnailReady.set(path, handle),
                (error) => reportFailure(MODULE, error),
            );
        }
    }

    override setProps(props?: ImgProps) {
        const { name, animation } = readImageProps(props);
        super.setProps(name);
        const { imgs, groups, keyFramesMap } = this.getConfig() as OldConfig;
        const img = imgs[name];
        if (img) {
            this.state = img.groupI === undefined ? undefined : this.pathOf(groups[img.groupI].path, name);
            return;
        }
        const short = keyFramesMap[name] ? name : name.slice(name.lastIndexOf('/') + 1);
        if (!keyFramesMap[short]) return;
        this.props = short;
        this.state = animation ?? keyFramesMap[short].animation;
        const frames = this.getSheet()?.keyframes?.[short];
        if (frames) this.thumbFrames(frames);
    }

    private isThumbShown(path: string) {
        const document = ImgMap.vdocument;
        return document === this.vdocument && !document?.isExistTextureRes(path) && thumbnailReady.has(thumbOf(path));
    }

    private pathOf(path: string, name: string): string {
        if (!this.isThumbShown(path)) return path;
        this.load(path, () => {
            if (this.props !== name) return;
            this.state = path;
            if (this.tree?.realNode) this.paint();
        });
        return thumbOf(path);
    }

    private load(path: string, done: () => void) {
        ImgMap.vdocument!.createGUITexture(path).then(done, (error) => reportFailure(MODULE, error));
    }

    private thumbFrames({ attrs }: KeyFrames) {
        for (const frame of attrs.find(({ key }) => key === 'backgroundImage')?.data ?? []) {
            const path = frame[1] as string;
            if (frame[2] || !this.isThumbShown(path)) continue;
            swap(frame, thumbOf(path));
            this.load(path, () => restore(frame));
        }
    }
}
