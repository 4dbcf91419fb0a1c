import type {FileInfoRecord} from '@/model/files/types';

/** One file of a draft: local while it uploads or after it failed, the server's record afterwards. */
export interface DraftFile extends Partial<FileInfoRecord> {
    /** The id that the composer gave the file. */
    clientId: string;
    localPath?: string;
    type?: string;
    loading?: boolean;
    failed?: boolean;
    /** Why it failed, in words for the user. */
    error?: string;
}

export interface MessageDraft {
    draft?: string;
    cursorPosition?: number;
    files?: DraftFile[];
}

/** Which draft: a channel's, or a thread's when it is a reply. */
export interface DraftKey {
    channelId?: string;
    rootId?: string;
}

/** The one place that a draft is for: a channel, or a thread in it. */
export interface DraftTarget extends DraftKey {
    channelId: string;
}

/** The server's record of an uploaded file. */
export function toFileInfo({clientId, localPath, type, loading, failed, error, ...info}: DraftFile): FileInfoRecord {
    return info as FileInfoRecord;
}
