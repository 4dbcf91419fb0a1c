import {shareDraft} from '@platform/shared_content';

/** The state of the share page, which is restored when the page opens again. */
interface ShareDraft {
    value: string;
    teamId: string;
    channelId: string;
    /** The user who pressed "Send", until the server has answered. */
    senderId?: string;
    /** Starts with the user's id. The server creates a single post for all requests with the same id. */
    pendingPostId: string;
    /** The uploaded files, and the only channel in which they can be posted. */
    fileIds: string[];
    fileChannelId: string;
    /** The text of the request that posts the message. Undefined until that is sent. */
    postedText?: string;
}

/** Returns the state that the device has stored for this share. Fields that were never set are missing. */
export const readDraft = () => shareDraft.read<ShareDraft>();

/** Changes some fields of the stored state. */
export const updateDraft = (change: Partial<ShareDraft>) => shareDraft.write({...readDraft(), ...change});
