/*
 * Confronts the app's actions with server answers that are malformed or sparse. The first test
 * gives each action the same odd body and accepts any result as long as nothing is thrown. The
 * second goes through the same steps with full and then with sparse answers, compares what the app
 * would show, and goes on in the sparse session with steps that change memberships and unread
 * counts. Both use one chat server, so what a step changes there remains for the later ones.
 */
import {expect, it} from 'vitest';
import {disableChannelCalls} from '@/calls/channel_calls';
import {getChannelStats} from '@/store/selectors/channels/channels';
import {canDeleteListedPost} from '@/store/selectors/posts/post_permissions';
import {getUserTimezone} from '@/store/selectors/settings/timezone';
import {getTeamMemberships} from '@/store/selectors/teams';
import {getChannelMembers} from '@/unused/actions/channel_members';
import {getChannelByNameAndTeamName} from '@/unused/actions/load_channels';
import {getMyPreferences} from '@/unused/actions/preferences';
import {byName} from '../../server/chat/by_name';
import {createChannel} from '../../server/chat/rules/channels/channels';
import {createPost} from '../../server/chat/rules/posts/posts';
import {createTeam} from '../../server/chat/rules/teams';
import {startChat} from '../../test/support/chat';
import {describeAll} from '../../test/support/describe_state';
import {enterChannel} from '../../test/support/enter_channel';
import * as browsing from './channels/browse_channels';
import * as members from './channels/channel_members';
import * as stats from './channels/channel_stats';
import {leaveChannel} from './channels/leave_channel';
import * as channels from './channels/load_channel';
import {loadChannelsForTeam} from './channels/load_team_channels';
import * as conversations from './direct_messages/create_direct_message';
import {handleEvent} from './live/events/handle_event';
import * as posts from './posts/loading/load_posts';
import {setUnreadPost} from './posts/mark_post_unread';
import {pinPost, unpinPost} from './posts/pin_post';
import {loadConfig} from './server/load_config';
import type {AsyncAction} from './server_call';
import {loadMe} from './session/load_me';
import {fetchMyCategories} from './sidebar/load_categories';
import {addUserToTeam} from './teams/join_team';
import * as teams from './teams/load_teams';
import {getThread} from './threads/load_thread';
import {getThreads} from './threads/load_threads';
import {getMe} from './users/own_profile';
import * as profiles from './users/profiles';
import {getStatusesByIds} from './users/statuses';

const {chat, controls, signIn} = await startChat();
const {user, team, channel} = byName(chat);
const [ada, ben, alpha, planning] = [user('ada').id, user('ben').id, team('alpha').id, channel('planning').id];

/**
 * Built once and dispatched again for every body, each time in a new session. The post id "p" need
 * not exist, since the replaced fetch gives the same body whatever is asked.
 */
const actions: Array<AsyncAction<unknown>> = [
    browsing.getChannels(alpha),
    browsing.getSharedChannels(alpha),
    browsing.getArchivedChannels(alpha),
    getChannelMembers(planning),
    members.addChannelMember(planning, ben),
    stats.getChannelStats(planning),
    stats.getChannelMemberCountsByGroup(planning, true),
    stats.getChannelTimezones(planning),
    channels.getChannel(planning),
    channels.getChannelAndMyMember(planning),
    getChannelByNameAndTeamName('alpha', 'planning'),
    conversations.makeDirectChannel(ben),
    conversations.makeGroupChannel([ben, user('cleo').id]),
    posts.getPost('p'),
    posts.getPostThread('p'),
    posts.getPostsAround(planning, 'p'),
    loadConfig(),
    loadMe(),
    fetchMyCategories(alpha),
    addUserToTeam(alpha, ada),
    loadChannelsForTeam(alpha),
    teams.getTeams(),
    teams.getMyTeams(),
    teams.getTeamByName('alpha'),
    teams.getMyTeamMembers(),
    teams.getMyTeamUnreads(),
    getThreads(ada, alpha),
    getThread(ada, alpha, 'p'),
    getMe(),
    getMyPreferences(),
    profiles.getProfiles(),
    profiles.getProfilesInChannel(planning, 0),
    profiles.autocompleteUsers('b', alpha, planning),
    profiles.getUserByUsername('ben'),
    getStatusesByIds([ben]),
];

// The bodies go from a wrong type at the top, such as null or 7, to wrong entries in a list and to
// an object whose fields have the wrong types, such as a number for the order of posts.
it.each(['null', '7', '[]', '{}', '[null]', '[7]', '[{}]', '{"order":7,"posts":null,"threads":null,"users":{}}'])(
    'no action fails by itself when the server answers %s',
    async body => {
        const app = await enterChannel(await signIn('ada'), 'planning');
        // Replaced only after the channel was entered, so the session starts from properly loaded
        // data and just the actions below meet the odd body.
        app.client.environment.fetch = async () => new Response(body);
        // Collected rather than thrown at once, so that one run names all actions that fail for
        // this body.
        const failures: unknown[] = [];
        for (const action of actions) {
            try {
                // An action that resolves to an error passes. Only an exception or a rejected
                // promise is a failure.
                await app.dispatch(action);
            } catch (error) {
                // The index points to the entry in the list of actions, as the thunks carry no
                // names of their own. The stack is cut to 400 characters to keep the report short.
                failures.push([actions.indexOf(action), String((error as Error).stack).slice(0, 400)]);
            }
        }
        expect(failures).toEqual([]);
    },
);

it('shows and does the same when the server leaves out empty fields and answers null', async () => {
    const post = createPost(chat, user('ben'), {channel_id: planning, message: 'Done.'});
    const room = {team_id: alpha, type: 'O', name: 'room', display_name: 'Room'} as const;
    // Created before the first run, so that both runs find the same channels.
    const {id: roomId} = createChannel(chat, user('ada'), room);
    // Signs in anew on each call, so the second run loads its state from sparse answers instead of
    // reusing what the first one stored.
    const describe = async () => {
        const app = await enterChannel(await signIn('ada'), 'planning');
        await app.dispatch(fetchMyCategories(alpha));
        await app.dispatch(getThreads(ada, alpha, {unread: false}));
        await app.dispatch(stats.getChannelStats(planning));
        // Pinned and unpinned again, so the server's pin is back where it was for the second run,
        // while the count in the store has gone through both changes.
        await app.dispatch(pinPost(post.id));
        await app.dispatch(unpinPost(post.id));
        await app.dispatch(setUnreadPost(ada, post.id));
        const state = app.getState();
        // Values read through selectors of their own, added to the general description of the
        // state.
        const more = {
            pinned: getChannelStats(state, planning)?.pinnedpost_count,
            canDelete: canDeleteListedPost(state, post),
            timezone: getUserTimezone(state, ada),
        };
        return {app, content: {...describeAll(state), ...more}};
    };
    // The full answers come first and set the standard. The switch to sparse answers below stays
    // on for the rest of the test.
    const {content} = await describe();
    controls.answerSparsely(true);
    const sparse = await describe();
    expect(sparse.content).toEqual(content);
    // From here on the steps change what the user belongs to or has unread, so they come after the
    // comparison.
    expect(await sparse.app.dispatch(leaveChannel(channel('budget')))).toEqual({data: true});
    expect(await sparse.app.dispatch(disableChannelCalls(planning))).toEqual({data: planning});
    const mention = createPost(chat, user('ben'), {channel_id: roomId, message: '@ada'});
    // The post and the mentions are JSON strings inside the event's data, so each is encoded on
    // its own.
    const data = {post: JSON.stringify(mention), mentions: JSON.stringify([ada])};
    // The event is handed over directly, so this step does not wait for a live connection. Its one
    // post mentions Ada, which makes one unread message and one mention in the room.
    await sparse.app.dispatch(handleEvent({event: 'posted', data, broadcast: {channel_id: roomId}}));
    expect(describeAll(sparse.app.getState()).unread).toMatchObject({Room: {messages: 1, mentions: 1}});
    // Ben creates the team, so the membership that is looked up at the end comes from
    // addUserToTeam.
    const {id: gamma} = createTeam(chat, user('ben'), {name: 'gamma', display_name: 'Gamma', allow_open_invite: true});
    await sparse.app.dispatch(addUserToTeam(gamma, ada));
    expect(getTeamMemberships(sparse.app.getState())).toHaveProperty(gamma);
});
