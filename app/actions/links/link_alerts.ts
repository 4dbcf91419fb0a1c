import type {Thunk} from '@/store/store';

/* The messages for links into the server that can't be opened. */

/** Shows that a link matches nothing on the server. */
export const badDeepLink =
    (): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell({title: 'mobile.server_link.error.title', text: 'mobile.server_link.error.text'});

/** Shows that the channel of a link is deleted, or closed to the user. */
export const errorBadChannel =
    (): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell('mobile.server_link.unreachable_channel.error');

/** Shows that the user of a link is deleted. */
export const errorBadUser =
    (): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell('mobile.server_link.unreachable_user.error');

/** Shows that the team of a link is deleted, or closed to the user. */
export const permalinkBadTeam =
    (): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell('mobile.server_link.unreachable_team.error');
