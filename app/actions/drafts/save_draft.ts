import {postRemoved} from '@/actions/posts/action_creators';
import {resumeUploads} from '@/actions/uploads/draft_files';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import type {PostRecord} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {findUnsentPosts} from '@/store/cleanup/kept_posts';
import {canViewMyChannel} from '@/store/selectors/channels/channel_browsing';
import {getChannelNameWithTeam} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPost, getSelectedPost, isPostSelected} from '@/store/selectors/posts/posts';
import {getDraftForChannel, getThreadDraft, selectDraft} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

/** Saves the text of the unsent message in a channel. */
export const handlePostDraftChanged =
    (channelId: string, draft: string): Thunk =>
    (dispatch, getState) => {
        if ((getDraftForChannel(getState(), channelId).draft ?? '') !== draft) {
            dispatch({type: 'POST_DRAFT_CHANGED', channelId, draft});
        }
    };

/** Saves the text of the unsent reply in a thread. */
export const handleCommentDraftChanged =
    (rootId: string, draft: string): Thunk =>
    (dispatch, getState) => {
        if ((getThreadDraft(getState(), rootId).draft ?? '') !== draft) {
            dispatch({type: 'COMMENT_DRAFT_CHANGED', rootId, draft});
        }
    };

/**
 * Saves the text of an unsent message or reply. Does nothing without a signed-in user: a composer may report its last
 * text after the logout.
 */
export const saveDraft =
    ({channelId, rootId}: DraftTarget, draft: string): Thunk =>
    (dispatch, getState) => {
        if (getCurrentUserId(getState())) {
            dispatch(rootId ? handleCommentDraftChanged(rootId, draft) : handlePostDraftChanged(channelId, draft));
        }
    };

const setDraft = ({channelId, rootId}: DraftTarget, draft: string, files: DraftFile[]): Action =>
    rootId ? {type: 'SET_COMMENT_DRAFT', rootId, draft, files} : {type: 'SET_POST_DRAFT', channelId, draft, files};

/**
 * Inserts a text and files at the start of a draft, and dispatches `removal`, which removes them from their old place. As
 * a single update, because another tab of the app could otherwise insert them, too.
 */
const moveToDraft =
    (target: DraftTarget, text: string, files: DraftFile[], removal: Action): Thunk =>
    (dispatch, getState, {events}) => {
        events.emit('SAVE_DRAFTS');
        const current = selectDraft(getState(), target.channelId, target.rootId);
        const draft = [text, current?.draft].filter(Boolean).join('\n');
        dispatch(batchActions([setDraft(target, draft, [...files, ...(current?.files ?? [])]), removal]));
    };

/**
 * Moves a message that can't be sent to the start of the draft of its channel or thread. A reply to a deleted thread goes
 * to the channel, unless the thread is still open.
 */
export const returnToDraft =
    (post: PostRecord, isThreadDeleted: boolean): Thunk =>
    (dispatch, getState) => {
        const {channel_id: channelId, root_id, message, file_ids = []} = post;
        const {files} = getState().entities.files;
        const draftFiles = file_ids.flatMap(id => files.get(id) ?? []).map(file => ({...file, clientId: file.id}));
        const rootId = isThreadDeleted && !isPostSelected(getState(), root_id) ? undefined : root_id;
        dispatch(moveToDraft({channelId, rootId}, message, draftFiles, postRemoved(post)));
    };

/** Moves the failed posts that match into their drafts, and returns them. */
const returnFailedPosts =
    (matches: (post: PostRecord) => boolean, isThreadDeleted: boolean): Thunk<PostRecord[]> =>
    (dispatch, getState) => {
        const failed = findUnsentPosts(getAllPosts(getState())).filter(post => post.failed && matches(post));
        // Each is inserted at the start of the draft, so the last one goes first.
        for (const post of failed.toSorted((a, b) => b.create_at - a.create_at)) {
            dispatch(returnToDraft(post, isThreadDeleted));
        }
        return failed;
    };

/** Matches the part of a thread's first line by which the user recognises the thread. */
const BEGINNING = /^.{0,100}/u;

const joinDistinct = (texts: Array<string | undefined>, separator: string): string =>
    [...new Set(texts)].filter(Boolean).join(separator);

/**
 * Tells the user in which channels and threads there are messages that can't be sent. Pass `before`, an earlier state, if
 * the store no longer has the channels.
 */
export const tellUnsent =
    (messages: Array<Pick<PostRecord, 'channel_id' | 'root_id'>>, before?: GlobalState): Thunk =>
    (_dispatch, getState, {tell}) => {
        const state = before ?? getState();
        const channels = messages.map(({channel_id}) => getChannelNameWithTeam(state, channel_id));
        const threads = messages.map(({root_id}) => getPost(state, root_id)?.message.match(BEGINNING)?.[0]);
        if (messages.length) {
            const values = {channelName: joinDistinct(channels, ', '), thread: joinDistinct(threads, '\n')};
            tell({title: 'mobile.post.failed_title', text: 'mobile.post.failed_reply', values});
        }
    };

/**
 * If the user is writing in a channel that was lost since `before`, or in a thread there, tells them that the message
 * can't be sent. Otherwise, they could go on in the channel that opens next without noticing.
 */
export const warnOfLostChannels =
    (before: GlobalState): Thunk =>
    (dispatch, getState, {events}) => {
        events.emit('SAVE_DRAFTS');
        const state = getState();
        const thread = getSelectedPost(before);
        const open = [
            {channel_id: getCurrentChannelId(state), root_id: ''},
            ...(thread ? [{channel_id: thread.channel_id, root_id: thread.id}] : []),
        ];
        const isLost = (id: string) => canViewMyChannel(before, id) && !canViewMyChannel(state, id);
        const isWriting = (id: string, rootId: string) =>
            // The form for the channel's name and header closes, too.
            selectDraft(state, id, rootId)?.draft || state.views.formTexts[`edit_channel ${id}`];
        const unsent = open.filter(({channel_id, root_id}) => isLost(channel_id) && isWriting(channel_id, root_id));
        dispatch(tellUnsent(unsent, before));
    };

/**
 * Moves the failed posts of channels into their drafts, and tells the user. Call it before the user leaves the
 * channels: the store then drops their posts, but keeps the drafts for the case that the user returns.
 */
export const rescueFailedPosts =
    (...channelIds: string[]): Thunk =>
    dispatch =>
        dispatch(tellUnsent(dispatch(returnFailedPosts(({channel_id}) => channelIds.includes(channel_id), false))));

/**
 * Keeps the unsent replies of a deleted thread: moves them to the channel's composer, or to that of the thread while it
 * is still open.
 */
export const rescueReplies =
    (channelId: string, rootId: string): Thunk =>
    (dispatch, getState, {events}) => {
        dispatch(returnFailedPosts(({root_id}) => root_id === rootId, true));
        events.emit('SAVE_DRAFTS');
        const {draft = '', files = []} = getThreadDraft(getState(), rootId);
        if (!isPostSelected(getState(), rootId) && (draft || files.length)) {
            dispatch(moveToDraft({channelId}, draft, files, setDraft({channelId, rootId}, '', [])));
            // The open composer of the channel has already looked for interrupted uploads.
            dispatch(resumeUploads({channelId}));
        }
    };
