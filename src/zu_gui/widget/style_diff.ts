import { ZUSYS } from 'zu_sys/index';
import type { Styles, VNode } from './node';
import { getVNodeWithRealNode } from './real_node';
import { differenceStyle, filteStyle } from './style';

const { relativePath } = ZUSYS.BaseTools;

const templatePath = (node: VNode) => node.widget?.tpl?.path ?? '';
const styleOf = (node: VNode | null | undefined): Styles => Object.assign({}, ...[node?.desc?.style ?? {}].flat());

/** Resolves a path that is relative to the node's template. Full addresses stay as they are. */
export const resolvePath = (node: VNode, source: string) =>
    source.includes(':') ? source : relativePath(source, templatePath(node));

export const isImageProperty = (name: string) => name === 'backgroundImage' || name === 'borderImageSource';

/**
 * Returns the styles that a widget's own template sets on its element. `node` places the widget: its styles are
 * excluded, and so are all properties set by the node that places the parent widget.
 */
export function setWidgetDiffStyle(node: VNode): Styles {
    const shown = getVNodeWithRealNode(node)?.ext?.style ?? {};
    const written = node.ext?.r_inneStyle as Styles | Styles[] | undefined;
    const own = differenceStyle(shown, Object.assign({}, ...[written ?? {}].flat()));
    return filteStyle(own, styleOf(node.widget?.parentNode));
}

/** Copies the values of `more` into `style`. The values null and undefined remove the property. */
export function mergeDiffStyle1(style: Styles, more: Styles): Styles {
    for (const [name, value] of Object.entries(more)) {
        if (value === undefined || value === null) delete style[name];
        else style[name] = value;
    }
    return style;
}

/** Like `mergeDiffStyle1`, but changes a copy. */
export const mergeDiffStyle = (style: Styles, more: Styles) => mergeDiffStyle1({ ...style }, more);

/** Resolves the image path at the start of a `border-image` value. */
export const verifyBorderImage = (node: VNode, value: string) =>
    value.trim().replace(/^(url\()?([^\s)]+)/, (_, open = '', source: string) => open + resolvePath(node, source));

/** Returns the styles of the node that places a widget, with resolved image paths. */
export function setAttStyle(node: VNode): Styles {
    const style = styleOf(node);
    for (const [name, value] of Object.entries(style)) {
        if (typeof value !== 'string') continue;
        if (isImageProperty(name)) style[name] = resolvePath(node, value);
        else if (name === 'borderImage') style[name] = verifyBorderImage(node, value);
    }
    return style;
}
