import { createMp3Encoder } from 'wasm-media-encoders';
import { RATE, type Wave } from '../../content/sounds/kit';

/** Constant bit rate: with a variable one, Firefox cuts off the end of short sounds. */
const KBITS_PER_SECOND = 48;

const SAMPLES_PER_FRAME = 576;

/** Number of silent samples that the encoder puts before the sound. */
const ENCODER_DELAY = 576;

/** Header of the frame with the tag: mono, 22,050 Hz, 64 kbit/s. The tag doesn't fit into a frame of 48 kbit/s. */
const TAG_HEADER = 0xfff380c4;
const TAG_BYTES = 208;

/** Returns the CRC-16 of the kind that the tag contains. */
function checksum(bytes: Uint8Array): number {
    let rest = 0;
    for (const byte of bytes) {
        rest ^= byte;
        for (let bit = 0; bit < 8; bit++) rest = (rest >> 1) ^ (rest & 1 ? 0xa001 : 0);
    }
    return rest;
}

/**
 * Returns a silent first frame with a LAME tag, which contains the number of samples to cut off at both ends. Without
 * the tag, decoders leave 50 ms of silence before each sound, and a gap in each loop.
 */
function makeTag(sound: Uint8Array, delay: number, length: number): Uint8Array {
    const frames = Math.round((sound.length * 8 * RATE) / (KBITS_PER_SECOND * 1000 * SAMPLES_PER_FRAME));
    const padding = frames * SAMPLES_PER_FRAME - delay - length;
    const fileBytes = TAG_BYTES + sound.length;
    const tag = Buffer.alloc(TAG_BYTES);
    tag.writeUInt32BE(TAG_HEADER);
    tag.write('Info', 13);
    // Flags: the number of frames, the file's size, a seek table and a quality follow.
    tag.writeUInt32BE(0b1111, 17);
    tag.writeUInt32BE(frames, 21);
    tag.writeUInt32BE(fileBytes, 25);
    // The seek table says where each hundredth of the duration begins, in 256ths of the file.
    for (let i = 0; i < 100; i++) tag[29 + i] = (i * 256) / 100;
    tag.write('LAME3.100', 133);
    tag.writeUIntBE((delay << 12) | padding, 154, 3);
    tag.writeUInt32BE(fileBytes, 161);
    tag.writeUInt16BE(checksum(sound), 165);
    tag.writeUInt16BE(checksum(tag.subarray(0, 167)), 167);
    return tag;
}

/** Encodes one channel of samples from -1 to 1. Decoders return exactly as many samples. */
export async function encodeMp3(wave: Wave, isLoop: boolean): Promise<Uint8Array> {
    // A loop is continued by one frame at both ends. Decoders cut these frames off, but need them to close it smoothly.
    const overlap = isLoop ? SAMPLES_PER_FRAME : 0;
    const samples = Float32Array.from(
        { length: wave.length + 2 * overlap },
        (_, i) => wave[(i - overlap + wave.length) % wave.length],
    );
    const encoder = await createMp3Encoder();
    encoder.configure({ channels: 1, sampleRate: RATE, outputSampleRate: RATE, bitrate: KBITS_PER_SECOND });
    // Both calls return the same memory, so the first result is copied.
    const sound = Buffer.concat([encoder.encode([samples]).slice(), encoder.finalize()]);
    return Buffer.concat([makeTag(sound, ENCODER_DELAY + overlap, wave.length), sound]);
}
