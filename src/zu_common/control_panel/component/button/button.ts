/*
 * Shows one button for `func`, or a row for `funcs`, and keeps the pressed state in the `btn`
 * property: a boolean for one button, a map from index to boolean for a row.
 */
import { Widget } from 'zu_gui/widget/widget';
import { HandlerResult } from 'zu_utils/util/event';
import type { EntryProps } from '../../main';

const labels: Record<string, string> = {
    Evaluation: '可见性检测',
    Animation: '场景动画',
    Particle: '粒子渲染',
    Shadow: '阴影渲染',
    Skeleton: '骨骼动画',
    'GUI Anime': 'GUI动画',
    'GUI ListTexture': 'GUI纹理列表',
};

/** A button, or a row of buttons. */
export class Button extends Widget<EntryProps> {
    get buttons() {
        const { func, funcs = [], funcNames = [], title, btn } = this.props;
        // A single function takes precedence over a list.
        if (func) return [{ label: labels[title] ?? title, isOn: btn === true }];
        return funcs.map((_func, i) => {
            const name = funcNames[i];
            return { label: labels[name] ?? name, isOn: btn instanceof Map && btn.get(i) === true };
        });
    }

    click() {
        (this.props.func as () => void)();
        this.props.btn = !this.props.btn;
        this.paint();
        return HandlerResult.BREAK_OK;
    }

    click2(index: number) {
        // The map is created at the first click in a row.
        const pressed = this.props.btn instanceof Map ? this.props.btn : new Map<number, boolean>();
        this.props.btn = pressed;
        this.props.funcs?.[index]?.();
        // Flipped after the function returns, so an exception leaves the state as it was.
        pressed.set(index, !pressed.get(index));
        this.paint();
        return HandlerResult.BREAK_OK;
    }
}
