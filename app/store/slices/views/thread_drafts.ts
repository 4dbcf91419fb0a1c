/*
 * Keeps unsent replies: the shared rules change a draft's files, the other handlers its text and
 * cursor.
 */
import {put, putOrDrop} from '@/utils/records';
import {slice} from '../../slice';
import {createDraftFileHandlers, createEmptyDraft, type Drafts} from './draft_files';

/**
 * Without a root id the action is ignored here.
 */
const fileRules = createDraftFileHandlers(({rootId}) => rootId);

/** The drafts of replies, by root post id. */
export const threadDrafts = slice<Drafts>(
    {},
    {
        ...fileRules,
        RECEIVED_POST_SELECTED: (drafts, {data}) => createEmptyDraft(drafts, data),
        COMMENT_DRAFT_CHANGED: (drafts, {rootId, draft}) => put(drafts, rootId, {...drafts[rootId], draft}),
        COMMENT_DRAFT_SELECTION_CHANGED: (drafts, {rootId, cursorPosition}) =>
            put(drafts, rootId, {...drafts[rootId], cursorPosition}),
        // Replaces the whole draft and resets the cursor, while the two handlers above keep the
        // other fields.
        SET_COMMENT_DRAFT: (drafts, {rootId, draft, files}) => put(drafts, rootId, {draft, cursorPosition: 0, files}),
        RECEIVED_LOCAL_DATA: (drafts, {data}) => putOrDrop(drafts, data.threadDrafts),
    },
);
