import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {getFormattedFileSize} from '@/model/files/files';

export interface FileLimits {
    areAllowed: boolean;
    maxCount: number;
    /** The limit per file, in bytes. */
    maxSize: number;
}

export interface FileError {
    id: MessageId;
    values?: TextValues;
}

/** Returns why the files can't be added to a draft, or undefined if they can. */
export function findFileError(
    files: readonly File[],
    existingCount: number,
    {areAllowed, maxCount, maxSize}: FileLimits,
): FileError | undefined {
    if (!areAllowed) {
        return {id: 'mobile.file_upload.disabled2'};
    }
    if (existingCount + files.length > maxCount) {
        return {id: 'mobile.file_upload.max_warning', values: {count: maxCount}};
    }
    if (files.some(({size}) => size > maxSize)) {
        return {id: 'file_upload.fileAbove', values: {max: getFormattedFileSize({size: maxSize})}};
    }
    return undefined;
}

/**
 * Splits files into those that can be added to a draft and errors for the others. An empty file is left out; any other
 * error rejects all files.
 */
export function checkFiles(files: readonly File[], existingCount: number, limits: FileLimits) {
    const filled = files.filter(({size}) => size > 0);
    const empty = files.filter(({size}) => !size);
    const error = findFileError(filled, existingCount, limits);
    const errors: FileError[] = [
        ...(error ? [error] : []),
        ...empty.map(({name}) => ({id: 'mobile.file_upload.empty' as const, values: {name}})),
    ];
    return {accepted: error ? [] : filled, errors};
}
