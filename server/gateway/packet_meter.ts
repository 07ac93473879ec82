import { countInMinute } from '../minute';

const CONTINUATION_BIT = 0x80;

/** Limits the length and number of MQTT packets, however they are split into WebSocket messages. */
export class PacketMeter {
    private state: 'kind' | 'length' | 'rest' = 'kind';
    private length = 0;
    private multiplier = 1;

    constructor(
        private readonly maxBytes: number,
        private readonly maxPerMinute: number,
    ) {}

    /**
     * Returns false when a packet announces more than `maxBytes`, or when more than `maxPerMinute` packets begin in a
     * minute.
     */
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
                if (countInMinute(this) > this.maxPerMinute) return false;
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
