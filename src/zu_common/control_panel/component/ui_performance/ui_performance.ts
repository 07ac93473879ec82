import { Display } from '../display';
import { read, rowsOf } from '../lines';

const MEMORY = '纹理占用的显存';

const labels: Record<string, string> = {
    FPS: '场景 渲染帧率',
    Render: '渲染耗时',
    Evalua: '模型可见性检测耗时',
    Anime: '动画耗时',
    Particle: '粒子系统耗时',
    DrawCalls: '渲染绘制次数',
};

/** Formats a number with `digits` decimals. Integers get none. */
const round = (value: unknown, digits: number) =>
    String(value).includes('.') ? Number(value).toFixed(digits) : String(value);

/** Shows measured values with their labels. */
export class Uiperformance extends Display {
    get rows() {
        return rowsOf(read(this.props.data)).map(([key, value]) => {
            const shown = key === MEMORY ? `${round(value, 1)}M` : round(value, 3);
            return ` ${labels[key] ?? key}: ${shown}`;
        });
    }
}
