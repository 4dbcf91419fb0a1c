import type {MessageId} from '@/i18n/messages';
import {isNetworkError, isUnauthorized} from '@/model/server_error';
import type {Thunk} from '@/store/store';

/* The messages for links into the server that can't be opened. */

/**
 * Shows the text, or that there is no connection if the server was not reached. An expired session has its own message.
 */
const tellReason =
    (text: MessageId, error: unknown): Thunk =>
    (_dispatch, _getState, {tell}) => {
        if (!isUnauthorized(error)) {
            tell(isNetworkError(error) ? 'mobile.failed_network_action.title' : text);
        }
    };

/** Shows that a link matches nothing on the server. */
export const badDeepLink =
    (): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell({title: 'mobile.server_link.error.title', text: 'mobile.server_link.error.text'});

/** Shows that the channel of a link is deleted, or closed to the user. */
export const errorBadChannel = (error?: unknown): Thunk =>
    tellReason('mobile.server_link.unreachable_channel.error', error);

/** Shows that the user of a link is deleted. */
export const errorBadUser = (error: unknown): Thunk => tellReason('mobile.server_link.unreachable_user.error', error);

/** Shows that the team of a link is deleted, or closed to the user. */
export const permalinkBadTeam =
    (): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell('mobile.server_link.unreachable_team.error');
