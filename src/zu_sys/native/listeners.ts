/**
 * Listeners of an event, in the order in which they were added. A listener that was added several times is called only
 * once per event. `start` is called when the first one is added.
 */
export class Listeners<Values extends unknown[]> {
    private list: ((...values: Values) => void)[] = [];

    constructor(private start?: () => void) {}

    readonly add = (listener: (...values: Values) => void) => {
        if (!this.list.includes(listener)) this.list = [...this.list, listener];
        const { start } = this;
        this.start = undefined;
        start?.();
    };

    readonly remove = (listener: (...values: Values) => void) => {
        this.list = this.list.filter((other) => other !== listener);
    };

    readonly notify = (...values: Values) => {
        for (const listener of this.list) {
            try {
                listener(...values);
            } catch (error) {
                console.error('a listener to the device failed:', error);
            }
        }
    };
}
