import type { Box } from './affine';
import type { Atlas } from './atlas';
import { alphaOf } from './color';
import { drawText } from './glyph_run';
import { isVisible, tint } from './gradient';
import { COLOR, IMAGE, Mesh, SHADOW } from './mesh';
import type { GuiNode } from './node';
import { drawPicture, drawSliced, fitPicture, type Picture } from './picture';
import { fillBox, frameBox } from './shapes';

/** Builds the meshes of a node without its children, from back to front. `scale` is screen pixels per unit. */
export function buildMeshes(node: GuiNode, scale: number, atlas: Atlas): Mesh[] {
    const { width, height, surface } = node;
    const meshes: Mesh[] = [];
    const box: Box = [0, 0, width, height];
    if (width > 0 && height > 0) {
        // An image without a size keeps waiting: it gets its size from the picture.
        node.waiting = false;
        const radius = Math.min(node.radius, width / 2, height / 2);
        const soft = radius || node.slanted ? 0.5 / scale : 0;
        const add = (kind: number, texture: unknown, bounds: Box = box) => {
            const mesh = new Mesh(kind, texture, bounds);
            meshes.push(mesh);
            return mesh;
        };
        const ready = (source: string): Picture | undefined => {
            if (!source) return undefined;
            const picture = surface.pictures.get(source);
            if (!picture) node.waiting = true;
            return picture;
        };

        if (node.shadow) addShadow(node, radius, scale, add);
        const fill = node.gradient ?? node.background;
        if (isVisible(fill)) {
            const mesh = add(COLOR, null);
            fillBox(mesh, box, radius, scale, soft);
            tint(mesh, fill, width, height);
        }
        const picture = node.canvas ?? ready(node.source);
        if (picture) {
            const [place, part] = fitPicture(picture, node.clip, node.fit, width, height);
            const mesh = add(IMAGE, picture.handle);
            drawPicture(mesh, place, part, radius, scale);
            tint(mesh, 0xffffffff, width, height);
        }
        if (alphaOf(node.borderColor) && node.borders.some((border) => border > 0)) {
            const mesh = add(COLOR, null);
            frameBox(mesh, box, node.borders, radius, scale, soft);
            tint(mesh, node.borderColor, width, height);
        }
        const frame = ready(node.frame);
        if (frame) {
            const mesh = add(IMAGE, frame.handle);
            drawSliced(mesh, frame, node.frameClip, node.slice, node.borders, width, height);
            tint(mesh, 0xffffffff, width, height);
        }
    }
    node.shelves.clear();
    if (node.text?.content) {
        const [l, t, r, b] = node.insets;
        meshes.push(...drawText(node.text, [l, t, width - r, height - b], node.cellScale, atlas, node.shelves));
    }
    return meshes;
}

/** Adds the shadow: a filled box if it is sharp; a blurred one is computed by the shader and has square corners. */
function addShadow(
    { shadow, width, height }: GuiNode,
    radius: number,
    scale: number,
    add: (kind: number, texture: unknown, bounds: Box) => Mesh,
) {
    const { x, y, blur, spread, color } = shadow!;
    const box: Box = [x - spread, y - spread, x + width + spread, y + height + spread];
    if (blur <= 0) {
        const mesh = add(COLOR, null, box);
        fillBox(mesh, box, radius && radius + spread, scale, 0.5 / scale);
        tint(mesh, color, width, height);
        return;
    }
    const extent = blur * 1.5; // three standard deviations of the blur: nothing is visible beyond
    const bounds: Box = [box[0] - extent, box[1] - extent, box[2] + extent, box[3] + extent];
    const mesh = add(SHADOW, null, bounds);
    mesh.quad(...bounds);
    mesh.shadow = { box, blur };
    tint(mesh, color, width, height);
}
