import type {FileInfoRecord} from './files';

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

export interface Dimension {
    deviceHeight: number;
    deviceWidth: number;
}

export type Orientation = 'PORTRAIT' | 'LANDSCAPE';

export interface KeptUnreadChannel {
    id: string;
    hadMentions: boolean;
}

/** What the user chose in the menus of a post, by the menu's action id. */
export type MenuChoices = Record<string, {text: string; value: string}>;
