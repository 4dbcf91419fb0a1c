import {put, putOrDrop} from '@/utils/records';
import {slice} from '../../slice';
import {createDraftFileHandlers, createEmptyDraft, type Drafts} from './draft_files';

const fileRules = createDraftFileHandlers(({channelId, rootId}) => (rootId ? undefined : channelId));

/** The drafts of new posts, by channel id. An archived channel keeps its draft, but shows no composer. */
export const channelDrafts = slice<Drafts>(
    {},
    {
        ...fileRules,
        SELECT_CHANNEL: (drafts, {data}) => createEmptyDraft(drafts, data),
        POST_DRAFT_CHANGED: (drafts, {channelId, draft}) => put(drafts, channelId, {...drafts[channelId], draft}),
        SET_POST_DRAFT: (drafts, {channelId, draft, files}) =>
            put(drafts, channelId, {draft, cursorPosition: 0, files}),
        RECEIVED_LOCAL_DATA: (drafts, {data}) => putOrDrop(drafts, data.channelDrafts),
    },
);
