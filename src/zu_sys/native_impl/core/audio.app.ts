/*
 * Lets the page control the app's audio player and listen to its events. A call such as `onEnded`
 * stores the listener under its event, and the event's first listener makes the app start
 * reporting. Each report then passes through `read`, which shapes the arguments, and on to all
 * listeners of that event in the same sound.
 */
import { Listeners } from 'zu_sys/native/listeners';
import { NativeHook } from './nativehook.app';
import { ownedService } from './service.app';

const { FuntionParameNumber: N, FuntionParameString: S } = NativeHook;

/**
 * The single source of event names: the `register` and `unregister` methods, the `on` and `off`
 * methods and the type `AudioEvent` all derive from it.
 */
const events = [
    ...(['Canplay', 'Ended', 'Error', 'Play', 'Pause', 'Stop', 'Seeking', 'Seeked'] as const),
    ...(['TimeUpdate', 'BufferUpdate', 'Waiting'] as const),
];

export type AudioEvent = (typeof events)[number];

/**
 * Gives each name an empty parameter list. The cast restores the exact names, which
 * `Object.fromEntries` loses.
 */
const forAll = <M extends string>(...names: M[]) =>
    Object.fromEntries(names.map((name) => [name, []])) as Record<M, []>;

const Player = ownedService(
    'Audio',
    {
        ...forAll(...events.map((event) => `register${event}` as const)),
        ...forAll('play', 'pause', 'stop'),
        initAudio: [S],
        seek: [N],
    },
    { ...forAll(...events.map((event) => `unregister${event}` as const)), destroy: [] },
);

interface Failure {
    errMsg: string;
    errCode: string | number;
}

/** Returns the arguments for the listeners of an event. */
const read = (event: AudioEvent, value: unknown): unknown[] => {
    // Errors reach listeners as two arguments, message and numeric code, so '10001' becomes 10001.
    // Other events pass their value as it is.
    if (event !== 'Error') return [value];
    const { errMsg, errCode } = value as Failure;
    return [errMsg, Number(errCode)];
};

/**
 * Parameters of type `never` let listeners with any parameter types fit.
 */
export type AudioListener = (...values: never[]) => void;

type Subscribe<R> = (event: AudioEvent, listener: AudioListener) => R;
/** `onEnded`, `offEnded`, and so on for every event. */
export type EventMethods<R> = { [E in `${'on' | 'off'}${AudioEvent}`]: (listener: AudioListener) => R };

/**
 * Makes two methods for each of the 11 events, so 22 in all. They only add the event's name and
 * leave the work to `on` and `off`.
 */
export const eventMethods = <R>(on: Subscribe<R>, off: Subscribe<R>) =>
    Object.fromEntries(
        events.flatMap((event) => [
            [`on${event}`, (listener: AudioListener) => on(event, listener)],
            [`off${event}`, (listener: AudioListener) => off(event, listener)],
        ]),
    ) as EventMethods<R>;

class Sound extends Player {
    /**
     * Entries appear with the first `on` and stay after `off`, so a later `on` reuses them.
     */
    private readonly listeners = new Map<AudioEvent, Listeners<never[]>>();

    constructor() {
        super();
        // The methods become properties of the instance, so each sound's closures use its own
        // `listeners`. They exist only at runtime, which is why the exported `Audio` adds them by
        // a cast.
        Object.assign(
            this,
            eventMethods(
                (event, listener) => this.listenersTo(event).add(listener),
                (event, listener) => this.listeners.get(event)?.remove(listener),
            ),
        );
    }

    /**
     * Returns the listeners of an event. The first one registers with the app, and all others share that registration.
     */
    private listenersTo(event: AudioEvent) {
        // `off` reads the map directly instead of coming through here, so removing an unknown
        // listener doesn't register anything with the app.
        const known = this.listeners.get(event);
        if (known) return known;
        const listeners: Listeners<never[]> = new Listeners(() =>
            this[`register${event}`]((value) => listeners.notify(...(read(event, value) as never[]))),
        );
        this.listeners.set(event, listeners);
        return listeners;
    }
}

/** A sound that the app's own player plays. */
export const Audio = Sound as new () => Sound & EventMethods<void>;
/**
 * Type and class share a name, so importers can use `Audio` as both.
 */
export type Audio = InstanceType<typeof Audio>;
