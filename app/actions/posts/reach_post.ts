import {enterChannel} from '@/actions/channels/follow_channel_link';
import {getChannel} from '@/actions/channels/load_channel';
import type {AsyncAction} from '@/actions/server_call';
import {addUserToTeam} from '@/actions/teams/join_team';
import {removeUserFromTeam} from '@/actions/teams/leave_team';
import {getTeamByName as fetchTeamByName} from '@/actions/teams/load_teams';
import type {ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import {isAnswered} from '@/model/server_error';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getTeamByName, getTeamMemberships} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import {getPostsAround, getPostThread} from './load_posts';

/** How many posts a link shows on either side of the one that it leads to. */
export const POSTS_BESIDE = 10;

/** Whether a post stands in a thread alone, and not in its channel. */
export const isReadInThread = (state: GlobalState, post?: PostRecord): boolean =>
    Boolean(post?.root_id) && isCollapsedThreadsEnabled(state);

/** `declined` when the user would rather not enter the post's channel, `hidden` when there is no such post for the user. */
type Outcome = 'reached' | 'declined' | 'hidden';

/** Whether a team of that name was entered just now. The empty name is that of a team that the user is in. */
const enterTeam =
    (teamName: string): AsyncAction<{id: string; isNew: boolean}> =>
    async (dispatch, getState) => {
        const stored = getTeamByName(getState(), teamName);
        const {data: team, error} = teamName && !stored ? await dispatch(fetchTeamByName(teamName)) : {data: stored};
        if (error) {
            return {error};
        }
        if (!team || getTeamMemberships(getState())[team.id]) {
            return {data: {id: team?.id ?? '', isNew: false}};
        }
        const joined = await dispatch(addUserToTeam(team.id, getCurrentUserId(getState())));
        return joined.error ? {error: joined.error} : {data: {id: team.id, isNew: true}};
    };

/** Null when the user would rather not enter the channel, or has closed the link meanwhile. */
const enterChannelOf =
    ({id, channel_id}: PostRecord): AsyncAction<ChannelRecord | null> =>
    async (dispatch, getState) => {
        const found = await dispatch(getChannel(channel_id));
        if (!found.data) {
            return found;
        }
        const isAwaited = getState().entities.posts.currentFocusedPostId === id;
        return isAwaited ? dispatch(enterChannel(found.data)) : {data: null};
    };

/**
 * Loads a post that somebody linked to, and its neighbours, and brings the user into its team and its channel. Whoever
 * does not get into the channel does not stay in the team.
 */
export const reachPost =
    (postId: string, teamName: string): AsyncAction<Outcome> =>
    async (dispatch, getState) => {
        const thread = await dispatch(getPostThread(postId));
        const post = getPost(getState(), postId);
        if (!post) {
            const {error} = thread;
            return isAnswered(error) ? {data: 'hidden'} : {error};
        }

        const team = await dispatch(enterTeam(teamName));
        if (team.error) {
            return {error: team.error};
        }
        if (!getMyChannelMember(getState(), post.channel_id)) {
            const entered = await dispatch(enterChannelOf(post));
            if (!entered.data) {
                if (team.data?.isNew) {
                    await dispatch(removeUserFromTeam(team.data.id, getCurrentUserId(getState())));
                }
                return entered.error ? {error: entered.error} : {data: 'declined'};
            }
        }
        // The post itself is there: its neighbours may stay away.
        if (!isReadInThread(getState(), post)) {
            await dispatch(getPostsAround(post.channel_id, postId, POSTS_BESIDE));
        }
        return {data: 'reached'};
    };
