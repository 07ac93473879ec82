/*
 * Collects the names and sources of the GUI's shaders in one table and registers them with a
 * render engine, which can then refer to them by name.
 */
import { gui } from './gui_lib';
import {
    canvas_text_fs_code,
    canvas_text_fs_shader_name,
    canvas_text_vs_code,
    canvas_text_vs_shader_name,
} from './shader_canvas_text';
import { clip_fs_code, clip_fs_shader_name, clip_vs_code, clip_vs_shader_name } from './shader_clip';
import { color_fs_code, color_fs_shader_name, color_vs_code, color_vs_shader_name } from './shader_color';
import { image_fs_code, image_fs_shader_name, image_vs_code, image_vs_shader_name } from './shader_image';
import { text_fs_code, text_fs_shader_name, text_vs_code, text_vs_shader_name } from './shader_text';

/**
 * Each entry is the name followed by the source, the order in which `initShaders` unpacks it. A
 * new shader needs an entry here for both its vertex and its fragment stage.
 */
const sources = [
    [color_vs_shader_name, color_vs_code],
    [color_fs_shader_name, color_fs_code],
    [image_vs_shader_name, image_vs_code],
    [image_fs_shader_name, image_fs_code],
    [clip_vs_shader_name, clip_vs_code],
    [clip_fs_shader_name, clip_fs_code],
    [text_vs_shader_name, text_vs_code],
    [text_fs_shader_name, text_fs_code],
    [canvas_text_vs_shader_name, canvas_text_vs_code],
    [canvas_text_fs_shader_name, canvas_text_fs_code],
];

/** Passes all shader sources to a render engine. */
export function initShaders(engine: number) {
    for (const [name, source] of sources) gui.set_shader(engine, name, source);
}
