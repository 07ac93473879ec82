const MORE = 0x80;

/** Follows the lengths that MQTT packets give of themselves, however they are cut into messages. */
export class PacketMeter {
    private part: 'kind' | 'length' | 'rest' = 'kind';
    private length = 0;
    private digit = 1;

    constructor(private readonly most: number) {}

    /** False once a packet is longer than any may be: nobody has to keep it until it is whole. */
    admits(bytes: Uint8Array): boolean {
        for (let at = 0; at < bytes.length; ) {
            if (this.part === 'rest') {
                const step = Math.min(this.length, bytes.length - at);
                this.length -= step;
                at += step;
            } else if (this.part === 'kind') {
                this.part = 'length';
                this.digit = 1;
                at++;
            } else {
                const byte = bytes[at++];
                this.length += (byte & ~MORE) * this.digit;
                this.digit *= MORE;
                if (this.length > this.most) return false;
                if (!(byte & MORE)) this.part = 'rest';
            }
            if (this.part === 'rest' && !this.length) this.part = 'kind';
        }
        return true;
    }
}
