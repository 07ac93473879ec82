/** Creates an object from alternating names and values. */
export function createVStyleWidthArr(list: readonly unknown[]): Record<string, unknown> {
    const style: Record<string, unknown> = {};
    // Takes two entries per step, so ['color', 'red'] gives { color: 'red' }; a name without a
    // value after it gets undefined.
    for (let i = 0; i < list.length; i += 2) style[list[i] as string] = list[i + 1];
    return style;
}

class TextForm {
    equal(other: unknown): boolean {
        // Compares the printed text, so two separate objects of 5 and 'px' are equal, both being
        // "5px".
        return String(this) === String(other);
    }
}

export class LengthData extends TextForm {
    constructor(
        public value: number,
        public unit: 'px' | '%' = 'px',
    ) {
        super();
    }

    override toString() {
        return `${this.value}${this.unit}`;
    }
}

export class MatrixData extends TextForm {
    values: number[];

    constructor(text: string) {
        super();
        // Number ignores spaces around a part, so "1, 0" prints as "1,0".
        this.values = text.split(',').map(Number);
    }

    override toString() {
        return this.values.join(',');
    }
}

export class Matrix3DData extends MatrixData {}
