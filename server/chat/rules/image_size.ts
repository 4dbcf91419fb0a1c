import type {PostImage} from '@/model/posts/types';

/** Of JPEG, the frame headers; the other marks from C0 to CF say something else. */
const isFrameHeader = (mark: number) => mark >= 0xc0 && mark <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(mark);

function readJpeg(view: DataView): PostImage | undefined {
    for (let at = 2; at + 9 < view.byteLength; at += 2 + view.getUint16(at + 2)) {
        if (isFrameHeader(view.getUint8(at + 1))) {
            return {format: 'jpeg', height: view.getUint16(at + 5), width: view.getUint16(at + 7)};
        }
    }
    return undefined;
}

/** By the picture's first two bytes. */
const READERS: Record<number, (view: DataView) => PostImage | undefined> = {
    35152: view => ({format: 'png', width: view.getUint32(16), height: view.getUint32(20)}),
    18249: view => ({format: 'gif', width: view.getUint16(6, true), height: view.getUint16(8, true)}),
    65496: readJpeg,
};

/** The size that a picture's own header tells; nothing for files that are no pictures or are broken. */
export function readImageSize(content: Uint8Array): PostImage | undefined {
    const view = new DataView(content.buffer, content.byteOffset, content.byteLength);
    return content.byteLength < 24 ? undefined : READERS[view.getUint16(0)]?.(view);
}
