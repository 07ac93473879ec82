const CONTINUATION_BIT = 0x80;

/** Follows the lengths that MQTT packets give of themselves, however they are cut into messages. */
export class PacketMeter {
    private state: 'kind' | 'length' | 'rest' = 'kind';
    private length = 0;
    private multiplier = 1;

    constructor(private readonly maxBytes: number) {}

    /** False once a packet is longer than any may be: nobody has to keep it until it is whole. */
    admits(bytes: Uint8Array): boolean {
        for (let at = 0; at < bytes.length; ) {
            if (this.state === 'rest') {
                const step = Math.min(this.length, bytes.length - at);
                this.length -= step;
                at += step;
            } else if (this.state === 'kind') {
                this.state = 'length';
                this.multiplier = 1;
                at++;
            } else {
                const byte = bytes[at++];
                this.length += (byte & ~CONTINUATION_BIT) * this.multiplier;
                this.multiplier *= CONTINUATION_BIT;
                if (this.length > this.maxBytes) return false;
                if (!(byte & CONTINUATION_BIT)) this.state = 'rest';
            }
            if (this.state === 'rest' && !this.length) this.state = 'kind';
        }
        return true;
    }
}
