import type {MessageDraft} from '@/model/drafts';
import type {GlobalState} from '@/store/state';

const EMPTY_DRAFT: MessageDraft = {draft: '', files: []};

export const getDraftForChannel = (state: GlobalState, channelId: string): MessageDraft =>
    state.views.channel.drafts[channelId] ?? EMPTY_DRAFT;

/** The stored draft of a reply, or of a post when there is no root post. */
export const selectDraft = (state: GlobalState, channelId: string, rootId?: string): MessageDraft | undefined =>
    rootId ? state.views.thread.drafts[rootId] : state.views.channel.drafts[channelId];

export const getProfileImageUri = (state: GlobalState): string => state.views.user.profileImageUri;
