/*
 * Answers two questions about message drafts: whether a file in a given draft is still uploading,
 * and what the current channel's draft is.
 */
import type {DraftTarget, MessageDraft} from '@/model/drafts';
import {getCurrentChannelId} from '@/store/selectors/current';
import {selectFilesFromDraft} from '@/store/selectors/drafts';
import {getDraftForChannel} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';

/** Whether a file of the draft is still being uploaded. */
export const checkForFileUploadingInChannel = (state: GlobalState, target: DraftTarget): boolean =>
    selectFilesFromDraft(state, target).some(({loading}) => loading);

/**
 * Reads the channel id from the state on each call, so the result follows a channel switch.
 */
export const getCurrentChannelDraft = (state: GlobalState): MessageDraft =>
    getDraftForChannel(state, getCurrentChannelId(state));
