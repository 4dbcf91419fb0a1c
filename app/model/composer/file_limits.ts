import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {getFormattedFileSize} from '@/model/files/files';

export interface FileLimits {
    areAllowed: boolean;
    maxCount: number;
    /** In bytes, of each file. */
    maxSize: number;
}

export interface FileFault {
    id: MessageId;
    values?: TextValues;
}

/** What is wrong with files that are to join a draft. None of them joins it then. */
export function findFileFault(
    files: readonly File[],
    present: number,
    {areAllowed, maxCount, maxSize}: FileLimits,
): FileFault | undefined {
    if (!areAllowed) {
        return {id: 'mobile.file_upload.disabled2'};
    }
    if (present + files.length > maxCount) {
        return {id: 'mobile.file_upload.max_warning', values: {count: maxCount}};
    }
    if (files.some(({size}) => size > maxSize)) {
        return {id: 'file_upload.fileAbove', values: {max: getFormattedFileSize({size: maxSize})}};
    }
    return undefined;
}

/** Picks the files that can join a draft. An empty one stays behind alone. */
export function checkFiles(files: readonly File[], present: number, limits: FileLimits) {
    const filled = files.filter(({size}) => size > 0);
    const empty = files.filter(({size}) => !size);
    const fault = findFileFault(filled, present, limits);
    const faults: FileFault[] = [
        ...(fault ? [fault] : []),
        ...empty.map(({name}) => ({id: 'mobile.file_upload.empty' as const, values: {name}})),
    ];
    return {accepted: fault ? [] : filled, faults};
}
