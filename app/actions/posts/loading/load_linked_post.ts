import {getChannel} from '@/actions/channels/load_channel';
import {joinUnlessMember} from '@/actions/links/follow_channel_link';
import type {AsyncAction} from '@/actions/server_call';
import {addUserToTeam} from '@/actions/teams/join_team';
import {removeUserFromTeam} from '@/actions/teams/leave_team';
import {getTeamByName as fetchTeamByName} from '@/actions/teams/load_teams';
import type {ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import {isNotFound, isPermanentError} from '@/model/server_error';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost, isReadInThread} from '@/store/selectors/posts/posts';
import {getTeamByName, getTeamMemberships} from '@/store/selectors/teams';
import {getPostsAround, getPostThread} from './load_posts';

/** The number of posts before and after the linked one. */
export const POSTS_BESIDE = 10;

/**
 * `declined`: the user does not want to join the channel. `hidden`: the post does not exist, or the user may not see
 * it.
 */
type Outcome = 'reached' | 'declined' | 'hidden';

/** Joins the team unless the user is a member. Links without a team name lead to a team of the user. */
const joinTeam =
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

/** Joins the channel of a post. Null when the user declines, or has closed the link in the meantime. */
const joinChannelOf =
    ({id, channel_id}: PostRecord): AsyncAction<ChannelRecord | null> =>
    async (dispatch, getState) => {
        const found = await dispatch(getChannel(channel_id));
        if (!found.data) {
            return found;
        }
        const isOpen = getState().entities.posts.currentFocusedPostId === id;
        return isOpen ? dispatch(joinUnlessMember(found.data)) : {data: null};
    };

/**
 * Loads a linked post with its thread and, unless it `isReadInThread`, with the posts around it. Joins its team and
 * channel. The result is "declined" if the user does not want to join, and "hidden" if the post can't be seen. A team
 * that was joined in vain is left again.
 */
export const loadLinkedPost =
    (postId: string, teamName: string): AsyncAction<Outcome> =>
    async (dispatch, getState) => {
        const thread = await dispatch(getPostThread(postId));
        const post = getPost(getState(), postId);
        // A stored post that was deleted in the meantime is only marked as deleted.
        if (!post || isNotFound(thread.error)) {
            const {error} = thread;
            return isPermanentError(error) ? {data: 'hidden'} : {error};
        }

        const team = await dispatch(joinTeam(teamName));
        if (team.error) {
            return {error: team.error};
        }
        if (!getMyChannelMember(getState(), post.channel_id)) {
            const joined = await dispatch(joinChannelOf(post));
            if (!joined.data) {
                if (team.data?.isNew) {
                    await dispatch(removeUserFromTeam(team.data.id, getCurrentUserId(getState())));
                }
                return joined.error ? {error: joined.error} : {data: 'declined'};
            }
        }
        if (isReadInThread(getState(), post)) {
            return {data: 'reached'};
        }
        const {error} = await dispatch(getPostsAround(post.channel_id, postId, {perPage: POSTS_BESIDE}));
        return error ? {error} : {data: 'reached'};
    };
