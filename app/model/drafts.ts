import type {FileInfoRecord} from '@/model/files/types';
import type {ById} from '@/utils/records';

/** A file of a draft. It has the server's fields once it is uploaded. */
export interface DraftFile extends Partial<FileInfoRecord> {
    /** The temporary id that this device gives to the file. */
    clientId: string;
    localPath?: string;
    type?: string;
    loading?: boolean;
    failed?: boolean;
    /** The error message of a failed upload. */
    error?: string;
}

export interface MessageDraft {
    draft?: string;
    cursorPosition?: number;
    files?: DraftFile[];
}

/** Identifies a draft: by the root post for a reply, otherwise by the channel. */
export interface DraftKey {
    channelId?: string;
    rootId?: string;
}

/** The channel or thread that a draft belongs to. */
export interface DraftTarget extends DraftKey {
    channelId: string;
}

/** Returns the server's fields of an uploaded file. */
export function toFileInfo({clientId, localPath, type, loading, failed, error, ...info}: DraftFile): FileInfoRecord {
    return info as FileInfoRecord;
}

/** Returns the drafts that have a text or a file. */
export const withoutEmpty = (drafts: ById<MessageDraft>): ById<MessageDraft> =>
    Object.fromEntries(Object.entries(drafts).filter(([, {draft, files}]) => draft || files?.length));
