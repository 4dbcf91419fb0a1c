import {toJpeg} from '@platform/convert_image';
import {buildFileUploadData} from '@/model/files/uploads';
import {getExtension} from '@/utils/mime_types';

interface UploadContent {
    name: string;
    type: string;
    content: Blob;
}

async function isJpeg(content: Blob): Promise<boolean> {
    const [first, second] = new Uint8Array(await content.slice(0, 2).arrayBuffer());
    return first === 0xff && second === 0xd8;
}

/**
 * Turns a ".heic" photo into a JPEG, which every device can show. Some pickers have converted it already, but kept its
 * name. If the browser can't decode it, it stays as it is.
 */
export async function convertHeic(file: UploadContent): Promise<UploadContent> {
    if (!/heic/i.test(getExtension(file.name))) {
        return file;
    }
    const content = (await isJpeg(file.content)) ? file.content : await toJpeg(file.content);
    const {name, type} = buildFileUploadData({uri: '', fileName: file.name});
    return content ? {name, type, content} : file;
}
