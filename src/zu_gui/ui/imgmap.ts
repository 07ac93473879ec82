import type { KeyFrames, Track } from 'zu_gui/engine/animation_tools';
import type { Document } from 'zu_gui/engine/document';
import { LengthUnitType } from 'zu_gui/engine/enum';
import { trackImage } from 'zu_gui/res/res_mgr';
import { Widget, type WidgetEntry } from 'zu_gui/widget/widget';
import { retry } from 'zu_sys/net/retry';
import { reportFailure } from 'zu_utils/util/failure';

import { loadThumb, restore, swap } from './thumbs';

const MODULE = 'zu_gui/ui/imgmap';

type Rect = { top: number; left: number; w: number; h: number };
type Sheet = { path: string; w: number; h: number };
type ThumbSheet = Sheet & { loadState?: number };

/** Position of an image in its sheet. An image without a sheet is only styled by its class. */
export type Img = Rect & {
    groupI?: number;
    clazz: string;
    boxClazz?: string;
    borderSlice?: boolean;
    /** Widths in pixels of the edges that keep their size when the image is stretched: top, right, bottom, left. */
    slices?: [number, number, number, number];
};

/** The images in the atlases, as the build has packed them. */
export interface ImgMapConfig {
    imgs: Record<string, Img>;
    groups: Sheet[];
    groupsMap: Record<string, number>;
    /** Thumbnails of the sheets, shown until the sheet itself is loaded. */
    thumbs?: Record<number, Rect & { groupI: number }>;
    thumbGroups?: ThumbSheet[];
    keyFramesMap: Record<string, { animation: string }>;
}

export type ImgProps = string | { name: string; animation?: string };

/** Returns the props of an image widget as an object. `name` is empty if the props contain none. */
export const readImageProps = (props?: ImgProps): Exclude<ImgProps, string> =>
    typeof props === 'string' ? { name: props } : { ...props, name: props?.name ?? '' };

type Clip = [top: number, right: number, bottom: number, left: number];
type Shown = { path?: string; clip?: string };

const percents = (clip: Clip) => clip.map((share) => `${share * 100}%`).join(' ');

const clipOf = ({ top, left, w, h }: Rect, sheet: Sheet): Clip => [
    top / sheet.h,
    (left + w) / sheet.w,
    (top + h) / sheet.h,
    left / sheet.w,
];

/** Excludes the outermost pixels, so that neighbouring images don't bleed in. */
function inset(from: number, to: number): [number, number] {
    const start = to - from > 1 ? from + 1 : from;
    return [start, to - start > 1 ? to - 1 : to];
}

/** Sheets that are loading, by path. */
const loads = new Map<string, Promise<void>>();

/** Loads a sheet, once for all widgets that need it. Retries after failures: otherwise, the thumbnails would stay. */
function loadSheet(path: string): Promise<void> {
    const known = loads.get(path);
    if (known) return known;
    const load = () => {
        const attempt = ImgMap.vdocument!.createGUITexture(path);
        trackImage(attempt.catch(() => {}));
        return attempt;
    };
    const onFirstError = (error: unknown) => reportFailure(MODULE, error);
    const loading = retry(load, () => true, onFirstError).finally(() => loads.delete(path));
    loads.set(path, loading);
    return loading;
}

/** Shows an image of the atlases, or plays one of their animations, by name. */
export class ImgMap extends Widget<ImgProps, Shown | string> {
    static vdocument?: Document;

    static override register(entry: WidgetEntry) {
        const config = entry.config?.value as ImgMapConfig | undefined;
        const used = new Set(Object.values(config?.thumbs ?? {}).map(({ groupI }) => groupI));
        for (const index of used) {
            const sheet = config!.thumbGroups![index];
            if (!ImgMap.vdocument || sheet.loadState !== undefined) continue;
            loadThumb(ImgMap.vdocument, sheet.path).then(
                (handle) => {
                    sheet.loadState = handle;
                },
                (error) => reportFailure(MODULE, error),
            );
        }
    }

    private get map(): ImgMapConfig {
        return this.getConfig();
    }

    private get hasThumbs() {
        return this.vdocument === ImgMap.vdocument && Boolean(this.map.thumbs);
    }

    override setProps(props?: ImgProps) {
        const { name, animation } = readImageProps(props);
        super.setProps(name);
        const img = this.map.imgs[name];
        if (img) this.showImage(name, img);
        else this.showAnimation(name, animation);
    }

    private showImage(name: string, img: Img) {
        if (typeof this.state !== 'object') this.state = {};
        if (img.groupI === undefined) return;
        const sheet = this.map.groups[img.groupI];
        const clip = clipOf(img, sheet);
        const thumb = this.hasThumbs && this.thumbOf(img.groupI, clip);
        const full = { path: sheet.path, clip: percents(clip) };
        this.state = thumb ? { path: thumb.path, clip: percents(thumb.clip) } : full;
        if (!thumb) return;
        loadSheet(sheet.path).then(() => {
            // The widget may show another image by now.
            if (this.props !== name) return;
            this.state = full;
            if (this.tree?.realNode) this.paint();
        });
    }

    /** Returns undefined if the sheet is already loaded or has no thumbnail. */
    private thumbOf(groupI: number, [top, right, bottom, left]: Clip): { path: string; clip: Clip } | undefined {
        const { thumbs, thumbGroups, groups } = this.map;
        const thumb = thumbs?.[groupI];
        if (!thumb || ImgMap.vdocument!.isExistTextureRes(groups[groupI].path)) return undefined;
        const sheet = thumbGroups![thumb.groupI];
        const [t, b] = inset(top * thumb.h + thumb.top, bottom * thumb.h + thumb.top);
        const [l, r] = inset(left * thumb.w + thumb.left, right * thumb.w + thumb.left);
        return { path: sheet.path, clip: [t / sheet.h, r / sheet.w, b / sheet.h, l / sheet.w] };
    }

    private showAnimation(name: string, animation?: string) {
        const { keyFramesMap } = this.map;
        let known = keyFramesMap[name];
        if (!known && name.includes('/')) {
            this.props = name.slice(name.lastIndexOf('/') + 1);
            known = keyFramesMap[this.props];
        }
        if (!known) return;
        this.state = animation ?? known.animation;
        const frames = this.getSheet()?.keyframes?.[this.props as string];
        if (frames && this.hasThumbs) this.thumbFrames(frames);
    }

    /**
     * Makes keyframes show the thumbnail of their sheet until the sheet is loaded. The original values are stored in
     * the keyframes.
     */
    private thumbFrames({ attrs }: KeyFrames) {
        const framesOf = (key: string) => attrs.find((track: Track) => track.key === key)?.data ?? [];
        const clips = framesOf('imageClip');
        const pictures = framesOf('backgroundImage');
        const { groupsMap } = this.map;
        pictures.forEach((frame, i) => {
            if (frame[2]) return;
            const path = frame[1] as string;
            const [from, until] = [frame[0], pictures[i + 1]?.[0] ?? 1.1];
            const own = clips.filter(([progress]) => progress >= from && progress < until);
            const thumbs = own.map(([, clip]) => this.thumbOf(groupsMap[path], clip as Clip));
            if (!thumbs[0]) return;
            swap(frame, thumbs[0].path);
            own.forEach((clip, at) => {
                swap(clip, [...thumbs[at]!.clip, LengthUnitType.Percent]);
            });
            loadSheet(path).then(() => [frame, ...own].forEach(restore));
        });
    }
}
