import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {getFormattedFileSize} from '@/model/files/files';

export interface FileLimits {
    areAllowed: boolean;
    maxCount: number;
    /** In bytes, of each file. */
    maxSize: number;
}

/** What is wrong with files that are to join a draft. None of them joins it then. */
export function findFileFault(
    files: ReadonlyArray<Pick<File, 'name' | 'size'>>,
    present: number,
    {areAllowed, maxCount, maxSize}: FileLimits,
): {id: MessageId; values?: TextValues} | undefined {
    if (!areAllowed) {
        return {id: 'mobile.file_upload.disabled2'};
    }
    if (present + files.length > maxCount) {
        return {id: 'mobile.file_upload.max_warning', values: {count: maxCount}};
    }
    if (files.some(({size}) => size > maxSize)) {
        return {id: 'file_upload.fileAbove', values: {max: getFormattedFileSize({size: maxSize})}};
    }
    const empty = files.find(({size}) => !size);
    return empty && {id: 'mobile.file_upload.empty', values: {name: empty.name}};
}
