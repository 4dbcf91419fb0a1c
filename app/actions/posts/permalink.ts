/*
 * Opens the sheet for a linked post once the channels of its team have loaded, and clears the
 * focused post on closing.
 */
import {loadChannelsByTeamName} from '@/actions/teams/load_team_channels';
import {isAnswered} from '@/model/server_error';
import {getPost as getStoredPost} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {getPost} from './loading/load_posts';
import {selectFocusedPostId} from './select_post';

type Empty = Record<never, never>;

/** Opens a linked post over the current screen. An empty team name means the current team. */
export const showPermalink =
    (teamName: string, postId: string): Thunk<Promise<Empty>> =>
    async (dispatch, getState, {openScreen, tell}) => {
        // Used for loading the channels alone; the screen below gets `teamName` as it was given.
        const name = teamName || (getCurrentTeam(getState())?.name ?? '');
        const onUnknownTeam = () => tell('mobile.server_link.unreachable_team.error');
        const {error} = await dispatch(loadChannelsByTeamName(name, onUnknownTeam));
        if (error) {
            return {};
        }
        // Only collapsed threads need the post in the store first; otherwise the sheet opens
        // without this fetch.
        if (isCollapsedThreadsEnabled(getState()) && !getStoredPost(getState(), postId)) {
            const missing = await dispatch(getPost(postId));
            // After a network failure, the screen lets the user try again.
            if (missing.error && isAnswered(missing.error)) {
                // The server has answered with an error, so nothing is selected or opened.
                return {};
            }
        }
        // Selected before the sheet opens, so that the new screen finds the id in the store.
        dispatch(selectFocusedPostId(postId));
        openScreen('Permalink', {focusedPostId: postId, teamName}, {kind: 'sheet', background: 'rgba(0,0,0,0.2)'});
        return {};
    };

export const closePermalink = (): Thunk<Promise<Empty>> => async dispatch => {
    dispatch(selectFocusedPostId(''));
    return {};
};
