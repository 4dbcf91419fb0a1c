import {getSharedFile, type SharedItem} from '@platform/shared_content';
import type {FormatText} from '@/i18n/use_text';
import {getFormattedFileSize, sanitizeFileName} from '@/model/files/files';
import {getExtension, getExtensionFromMime, lookupMimeType} from '@/utils/mime_types';

export interface ShareFile {
    extension: string;
    filename: string;
    /** The path for `getSharedFile`. */
    fullPath: string;
    mimeType: string;
    /** Formatted, such as "2 MB". */
    size: string;
    /** The type that the other app has given. */
    type?: string;
}

export interface SharedItems {
    /** The message about a file that can't be read. */
    error?: string;
    files: ShareFile[];
    /** All texts, separated by line breaks. */
    value: string;
    /** In bytes. */
    totalSize: number;
}

/**
 * Returns the names, type and size of a shared file. The other app chooses the name, which may be a path or lack an
 * extension.
 */
export function describeFile({value: fullPath, type}: SharedItem, size: number): ShareFile {
    const name = sanitizeFileName(fullPath.split(/[/\\]/).at(-1) ?? '');
    const missing = name.includes('.') ? undefined : getExtensionFromMime(type);
    const filename = missing ? `${name}.${missing}` : name;
    return {
        extension: filename.includes('.') ? getExtension(filename) : '',
        filename,
        fullPath,
        mimeType: type || lookupMimeType(filename),
        size: getFormattedFileSize({size}),
        type,
    };
}

/** Joins the texts and describes the files, up to the first file that can't be read. */
export async function getSharedItems(items: SharedItem[], text: FormatText): Promise<SharedItems> {
    const texts: string[] = [];
    const files: ShareFile[] = [];
    let totalSize = 0;
    let error: string | undefined;
    for (const item of items) {
        if (item.isString) {
            texts.push(item.value);
            continue;
        }
        try {
            const file = getSharedFile(item.value);
            await file.slice(0, 1).arrayBuffer();
            files.push(describeFile(item, file.size));
            totalSize += file.size;
        } catch {
            error = text('mobile.extension.file_error');
            break;
        }
    }
    return {error, files, value: texts.join('\n'), totalSize};
}
