/*
 * Encodes raw pixels as a PNG with one compressed data chunk.
 */
import {crc32, deflateSync} from 'node:zlib';

/**
 * The length counts only the data, while the checksum covers type and data. These fields add 8
 * bytes to `body`.
 */
function chunk(type: string, data: Uint8Array): Buffer {
    const body = Buffer.concat([Buffer.from(type), data]);
    const framed = Buffer.alloc(body.length + 8);
    framed.writeUInt32BE(data.length);
    body.copy(framed, 4);
    framed.writeUInt32BE(crc32(body), body.length + 4);
    return framed;
}

/** A picture of red, green and blue bytes, row by row, as a PNG file. */
export function encodePng(width: number, height: number, pixels: Uint8Array): Uint8Array {
    const header = Buffer.alloc(13);
    header.writeUInt32BE(width, 0);
    header.writeUInt32BE(height, 4);
    // Eight bits per channel, colour type 2 for RGB; the last three bytes stay 0.
    header.set([8, 2], 8);

    const stride = width * 3;
    const UP = 2;
    const rows = Buffer.alloc((stride + 1) * height);
    for (let y = 0; y < height; y++) {
        const start = y * (stride + 1);
        // Each row starts with its filter type.
        rows[start] = UP;
        for (let i = 0; i < stride; i++) {
            const above = y === 0 ? 0 : (pixels[(y - 1) * stride + i] ?? 0);
            // The buffer stores differences modulo 256: 10 below 250 becomes 16.
            rows[start + 1 + i] = (pixels[y * stride + i] ?? 0) - above;
        }
    }
    const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
    const empty = new Uint8Array();
    return Buffer.concat([
        signature,
        chunk('IHDR', header),
        chunk('IDAT', deflateSync(rows, {level: 6})),
        chunk('IEND', empty),
    ]);
}
