/** Commands of the GUI engine by their numbers in recordings. The numbers between these groups are unused. */
const runs: [from: number, names: string][] = [
    [0, 'force_update_text'],
    [
        3,
        'create_canvas_node update_canvas remove_node set_project_transfrom set_view_port add_canvas_font ' +
            'bind_render_target create_render_target destroy_node set_transform_will_change set_canvas_size ' +
            'set_height_percent set_height_auto set_width_percent set_width_auto set_max_height_percent ' +
            'set_min_height_percent set_max_width_percent set_min_width_percent set_margin_percent ' +
            'set_margin_auto create_class_by_bin set_class get_layer set_default_style_by_bin get_class ' +
            'create_engine set_shader set_clear_color nullify_clear_color node_info',
    ],
    [35, 'set_render_dirty'],
    [38, 'add_font_face create_gui'],
    [41, 'content_box'],
    [
        43,
        'set_border_image_slice set_border_image_clip set_border_image_repeat set_image_clip set_object_fit ' +
            'set_border_image set_filter_hsi render set_enable query iter_query',
    ],
    [55, 'create_text_node create_image_node create_node'],
    [59, 'cal_layout append_child insert_before'],
    [63, 'first_child last_child next_sibling previous_sibling node_is_exist set_background_rgba_color'],
    [70, 'set_background_linear_gradient_color set_src'],
    [73, 'set_text_content set_display'],
    [77, 'set_overflow set_opacity set_zindex set_visibility'],
    [82, 'set_text_align'],
    [84, 'set_letter_spacing'],
    [86, 'set_line_height'],
    [88, 'set_text_indent'],
    [90, 'set_white_space set_text_stroke set_text_linear_gradient_color set_text_shadow set_text_rgba_color'],
    [97, 'set_font_style'],
    [99, 'set_font_weight'],
    [101, 'set_font_size'],
    [103, 'set_font_family'],
    [105, 'set_flex_direction set_flex_wrap set_flex_grow set_flex_shrink'],
    [111, 'set_margin set_border set_border_color set_border_radius set_box_shadow'],
    [
        120,
        'set_padding set_padding_percent offset_width set_width offset_height set_height set_max_width ' +
            'set_max_height set_min_width set_min_height set_position set_position_percent set_position_type ' +
            'offset_top offset_left set_align_content set_align_items set_align_self set_justify_content ' +
            'clear_transform transform_translate_x_percent transform_translate_y_percent transform_translate_x ' +
            'transform_translate_y transform_translate_percent transform_translate transform_scale ' +
            'transform_rotate transform_origin set_word_spacing add_class add_class_start add_class_end ' +
            'set_text_content_utf8',
    ],
];

/**
 * Names by number. The gaps between the groups stay holes in the array: `forEach` skips them, so
 * `wrapCommands` sees real commands only, and reading one, such as 34, gives undefined, as the
 * element type allows.
 */
export const CmdList: (string | undefined)[] = [];
/**
 * The inverse of `CmdList`. A name must occur just once in the groups, since a second occurrence
 * would replace its number here while both entries stayed in the list.
 */
export const CmdType: Record<string, number> = {};

// Numbers follow from position: the group from 3 gives `create_canvas_node` 3, `update_canvas` 4
// and `node_info` 33. Recordings store these numbers, not names, so inserting a name inside a
// group shifts those after it, and existing files would replay as other commands. A group must
// also end before the next one starts, or the later group overwrites its entries.
for (const [from, names] of runs) {
    // Splits at single spaces, so a group's text that is joined from several pieces needs a space
    // at the end of each piece but the last.
    names.split(' ').forEach((name, i) => {
        CmdList[from + i] = name;
        CmdType[name] = from + i;
    });
}
