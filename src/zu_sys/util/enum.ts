/**
 * Offers a single choice of audio source, `Auto`, whose value is the falsy 0.
 */
export enum AudioSource {
    Auto,
}
