import type {ActionOf} from '@/store/actions';
import type {Drafts} from '@/store/slices/views/draft_files';
import {threadDrafts} from '@/store/slices/views/thread_drafts';

/** Adds files to the draft of a reply while they are being uploaded. */
export const handleSetTempUploadFilesForPostDraft = (
    drafts: Drafts,
    action: ActionOf<'SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT'>,
): Drafts => threadDrafts(drafts, action);
