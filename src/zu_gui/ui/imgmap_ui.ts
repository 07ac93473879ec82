import { list, Widget } from 'zu_gui/widget/widget';
import { ImgMap, type ImgProps, readImageProps } from './imgmap';

/** Size at which `ImgMap1` shows an image; true for the image's own size. */
export type ShowSize = true | { showW: number; showH: number };

/** Shows an image by name, at the size that this widget's configuration sets for it. */
export class ImgMap1 extends Widget {
    static widgetName?: string;

    override setProps(props?: ImgProps) {
        ImgMap1.widgetName ??= list().find((entry) => entry.proto === ImgMap)?.name;
        const { name, animation } = readImageProps(props);
        const size = this.getConfig()?.[name] as ShowSize | undefined;
        this.state = {
            widget: ImgMap1.widgetName,
            style: size === true ? undefined : size,
            nextProps: { name, animation },
        };
    }
}
