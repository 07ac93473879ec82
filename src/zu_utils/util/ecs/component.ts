import type { BonBuffer } from 'zu_utils/serialization/bon';
import type { Notify } from './notify';

export class Component {
    __notify__?: Notify;
    __id__?: number;

    static bonDeCode(buffer: BonBuffer): Component {
        return new Component().bonDecode(buffer);
    }

    bonEncode(buffer: BonBuffer): BonBuffer {
        return buffer;
    }

    bonDecode(_buffer: BonBuffer): this {
        return this;
    }

    recycle() {}
}

/** Decorator that notifies the store of every assignment to a field, even if the value stays the same. */
export function writeNotify(proto: object, field: string, accessor?: PropertyDescriptor): void {
    if (!accessor) {
        defineNotifyingField(proto, field);
        return;
    }
    const { get, set } = accessor;
    if (!get || !set) throw new Error('仅定义set访问器或仅定义get访问器， 不能使用‘writeNotify’装饰器');
    accessor.set = function (this: Component, value: unknown) {
        set.call(this, value);
        this.__notify__?.modifyEvent(this.__id__ as number, field);
    };
}

function defineNotifyingField(proto: object, field: string) {
    const stored = `_${field}`;
    Object.defineProperty(proto, field, {
        configurable: true,
        enumerable: true,
        get(this: Record<string, unknown>) {
            return this[stored];
        },
        set(this: Component & Record<string, unknown>, value: unknown) {
            this[stored] = value;
            const store = this.__notify__;
            if (store !== undefined && store.modifyListners.length !== 0) {
                store.modifyEvent(this.__id__ as number, field);
            }
        },
    });
}

/** A component with a single number. Instances are pooled. */
export class NumComponent extends Component {
    static Pool: NumComponent[] = [];
    _value = 0;

    static create(value = 0): NumComponent {
        const made = NumComponent.Pool.pop() ?? new NumComponent();
        made._value = value;
        return made;
    }

    static override bonDeCode(buffer: BonBuffer): NumComponent {
        return new NumComponent().bonDecode(buffer);
    }

    get value() {
        return this._value;
    }

    set value(value: number) {
        this._value = value;
        this.__notify__?.modifyEvent(this.__id__ as number, 'value');
    }

    override bonEncode(buffer: BonBuffer) {
        return Number.isInteger(this._value) ? buffer.writeInt(this._value) : buffer.writeF64(this._value);
    }

    override bonDecode(buffer: BonBuffer) {
        this._value = buffer.readNumber();
        return this;
    }

    clone() {
        const copy = new NumComponent();
        copy._value = this._value;
        return copy;
    }

    override recycle() {
        this._value = 0;
        NumComponent.Pool.push(this);
    }
}
