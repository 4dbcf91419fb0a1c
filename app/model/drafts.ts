import type {FileInfoRecord} from '@/model/files/types';

/** One file of a draft: local while it uploads or after it failed, the server's record afterwards. */
export interface DraftFile extends Partial<FileInfoRecord> {
    /** The id that the composer gave the file. */
    clientId: string;
    localPath?: string;
    type?: string;
    loading?: boolean;
    failed?: boolean;
}

export interface MessageDraft {
    draft?: string;
    cursorPosition?: number;
    files?: DraftFile[];
}
