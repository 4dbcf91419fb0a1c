import {loadChannelsByTeamName} from '@/actions/channels/load_team_channels';
import {startNavigation} from '@/actions/channels/switch_channel';
import {permalinkBadTeam} from '@/actions/links/link_alerts';
import {selectFocusedPostId} from '@/actions/posts/select_post';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';

type Empty = Record<never, never>;

/**
 * Opens a linked post over the current screen, or tells the user that the team is unknown. Does nothing if the user has
 * opened another channel or link, or gone on writing, while the team was loading. An empty team name means the current
 * team.
 */
export const showPermalink =
    (teamName: string, postId: string): Thunk<Promise<Empty>> =>
    async (dispatch, getState, {openScreen}) => {
        const isLatest = dispatch(startNavigation());
        const name = teamName || (getCurrentTeam(getState())?.name ?? '');
        const onUnknownTeam = () => dispatch(permalinkBadTeam());
        const {error} = await dispatch(loadChannelsByTeamName(name, onUnknownTeam));
        if (error || !isLatest()) {
            return {};
        }
        dispatch(selectFocusedPostId(postId));
        openScreen('Permalink', {focusedPostId: postId, teamName}, {kind: 'sheet', background: 'rgba(0,0,0,0.2)'});
        return {};
    };

/** Clears the linked post in the store. Call it when the screen of the link closes: this does not close the screen. */
export const closePermalink = (): Thunk<Promise<Empty>> => async dispatch => {
    dispatch(selectFocusedPostId(''));
    return {};
};
