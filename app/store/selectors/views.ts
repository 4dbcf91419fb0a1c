import type {MessageDraft} from '@/model/drafts';
import type {GlobalState} from '@/store/state';

const EMPTY_DRAFT: MessageDraft = {draft: '', files: []};

export const getDraftForChannel = (state: GlobalState, channelId: string): MessageDraft =>
    state.views.channel.drafts[channelId] ?? EMPTY_DRAFT;

export const getThreadDraft = (state: GlobalState, rootId: string): MessageDraft =>
    state.views.thread.drafts[rootId] ?? EMPTY_DRAFT;

/** The draft of a thread or, without a root post, of the channel. Undefined if there is none. */
export const selectDraft = (state: GlobalState, channelId: string, rootId?: string): MessageDraft | undefined =>
    rootId ? state.views.thread.drafts[rootId] : state.views.channel.drafts[channelId];

/** The local URL of the user's new profile picture while it is being uploaded, or empty. */
export const getProfileImageUri = (state: GlobalState): string => state.views.user.profileImageUri;

/** Returns the link that has opened the app, until it is followed or its message closed. Then an empty text. */
export const getDeepLinkUrl = (state: GlobalState): string => state.views.root.deepLinkURL;

/** Returns the name of a channel that is opening in place of the current one. Otherwise empty. */
export const getOpeningName = ({views}: GlobalState): string =>
    views.channel.loading ? views.channel.displayName : '';
