import type {ActionOf} from '@/store/actions';
import {channelDrafts} from '@/store/slices/views/channel_drafts';
import type {Drafts} from '@/store/slices/views/draft_files';

/** Adds files to the draft of a new post while they are being uploaded. */
export const handleSetTempUploadFilesForPostDraft = (
    drafts: Drafts,
    action: ActionOf<'SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT'>,
): Drafts => channelDrafts(drafts, action);
