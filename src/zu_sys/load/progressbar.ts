interface Settings {
    text_color?: string;
    bar_bgcolor?: string;
    bar_color?: string;
}

const TICK_MS = 100;

const element = (name: string, style: Partial<CSSStyleDeclaration>) => {
    const node = document.createElement('div');
    node.className = `loading-${name}`;
    node.setAttribute('zu', '1');
    Object.assign(node.style, style);
    return node;
};

/** Progress bar at the bottom of the page. Sized in rem, which the page scales with the window. */
export class ProgressBar {
    private total = 0;
    private loaded = 0;
    private startCount = 0;
    private shown = -1;
    private pulse = 0;
    private timer?: ReturnType<typeof setTimeout>;
    private readonly text: HTMLElement;
    private readonly frame: HTMLElement;
    private readonly fill: HTMLElement;

    constructor({ text_color = '#fff', bar_bgcolor = '#262626', bar_color = 'rgb(162, 131, 39)' }: Settings = {}) {
        this.text = element('text', {
            position: 'absolute',
            left: '0',
            bottom: '1.875rem',
            width: '100%',
            height: '2rem',
            textAlign: 'center',
            fontSize: '1.25rem',
            color: text_color,
        });
        this.frame = element('bar', {
            position: 'absolute',
            left: '3%',
            bottom: '1rem',
            width: '94%',
            height: '0.625rem',
            borderRadius: '0.625rem',
            overflow: 'hidden',
            background: bar_bgcolor,
        });
        this.fill = element('fill', {
            width: '0%',
            height: '100%',
            borderRadius: '0.3125rem',
            backgroundColor: bar_color,
        });
        this.frame.append(this.fill);
    }

    show(text: string, total: number, start: number) {
        this.text.innerHTML = text;
        this.total = total;
        this.startCount = start;
        if (this.timer) return;
        // Replaces the text and bar that the page itself has shown until now.
        document.getElementById('opening')?.remove();
        (document.getElementById('frame') ?? document.body).append(this.text, this.frame);
        this.tick();
    }

    onProcess(_path: string, _step: string, _total: number, loaded: number) {
        this.loaded = loaded;
    }

    flush() {
        this.pulse += 3;
        this.text.style.opacity = String((Math.abs((this.pulse % 80) - 40) + 10) / 50);
        if (this.loaded === this.shown) return;
        this.shown = this.loaded;
        const whole = this.total - this.startCount;
        this.fill.style.width = `${whole ? Math.min((100 * (this.loaded - this.startCount)) / whole, 100) : 0}%`;
    }

    clear() {
        clearTimeout(this.timer);
        this.timer = undefined;
        this.total = this.loaded = this.startCount = 0;
        this.text.remove();
        this.frame.remove();
    }

    private tick() {
        this.flush();
        this.timer = setTimeout(() => this.tick(), TICK_MS);
    }
}
