import { list, Widget } from 'zu_gui/widget/widget';
import { ImgMap, type ImgProps, readPicture } from './imgmap';

/** The size at which a set shows a picture; true for the picture's own. */
export type ShowSize = true | { showW: number; showH: number };

/** A screen's set of pictures, with the sizes that it shows them in. */
export class ImgMap1 extends Widget {
    static widgetName?: string;

    override setProps(props?: ImgProps) {
        ImgMap1.widgetName ??= list().find((entry) => entry.proto === ImgMap)?.name;
        const { name, animation } = readPicture(props);
        const size = this.getConfig()?.[name] as ShowSize | undefined;
        this.state = {
            widget: ImgMap1.widgetName,
            style: size === true ? undefined : size,
            nextProps: { name, animation },
        };
    }
}
