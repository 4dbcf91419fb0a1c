import {loadedTeamsOf} from '@/actions/channels/loaded_teams';
import {openedChannelOf} from '@/actions/channels/opened_channel';
import {refreshChannelWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {findPosts, isSystemMessage} from '@/model/posts/posts';
import {getChannelByName} from '@/store/selectors/channels/channels';
import {getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getTeamByName} from '@/store/selectors/teams';
import type {TestApp} from './test_app';

/**
 * Opens a channel of the team Alpha without marking it as read, and loads its newest posts. Returns the app with
 * functions that read these posts.
 */
export async function enterChannel(app: TestApp, name: string) {
    const teamId = getTeamByName(app.getState(), 'alpha')?.id ?? '';
    const [channels, channelMembers] = await Promise.all([
        app.client.getMyChannels(teamId, false, 0),
        app.client.getMyChannelMembers(teamId),
    ]);
    app.dispatch({type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: {channels, channelMembers}});
    loadedTeamsOf(app.services).add(teamId);
    app.dispatch({type: 'SELECT_TEAM', data: teamId});
    const channelId = getChannelByName(app.getState(), name)?.id ?? '';
    app.dispatch({type: 'SELECT_CHANNEL', data: channelId});
    await app.dispatch(refreshChannelWithRetry(channelId));
    openedChannelOf(app.services).id = channelId;

    const getVisiblePosts = () => {
        const {posts} = app.getState().entities.posts;
        const ids = getPostIdsInChannel(app.getState(), channelId) ?? [];
        return findPosts(posts, ids).filter(post => !isSystemMessage(post));
    };
    return {
        ...app,
        teamId,
        channelId,
        /** Returns the texts of the loaded posts, newest first, without system messages. */
        getMessages: () => getVisiblePosts().map(({message}) => message),
        /** Returns the loaded post with that text. Throws if there is none. */
        find: (message: string) => {
            const post = getVisiblePosts().find(shown => shown.message === message);
            if (!post) {
                throw new Error(`No post says "${message}".`);
            }
            return post;
        },
    };
}
