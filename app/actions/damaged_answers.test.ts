import {expect, it} from 'vitest';
import {disableChannelCalls} from '@/calls/channel_calls';
import {getChannelMembers} from '@/unused/actions/channel_members';
import {getChannelByNameAndTeamName} from '@/unused/actions/load_channels';
import {getMyPreferences} from '@/unused/actions/preferences';
import {byName} from '../../server/chat/by_name';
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
import * as posts from './posts/loading/load_posts';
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

it.each(['null', '7', '[]', '{}', '[null]', '[7]', '[{}]', '{"order":7,"posts":null,"threads":null,"users":{}}'])(
    'no action fails by itself when the server answers %s',
    async body => {
        const app = await enterChannel(await signIn('ada'), 'planning');
        app.client.environment.fetch = async () => new Response(body);
        const failures: unknown[] = [];
        for (const action of actions) {
            try {
                await app.dispatch(action);
            } catch (error) {
                failures.push([actions.indexOf(action), String((error as Error).stack).slice(0, 400)]);
            }
        }
        expect(failures).toEqual([]);
    },
);

it('shows and does the same when the server leaves out empty fields and answers null', async () => {
    const describe = async () => {
        const app = await enterChannel(await signIn('ada'), 'planning');
        await app.dispatch(fetchMyCategories(alpha));
        await app.dispatch(getThreads(ada, alpha, {unread: false}));
        return {app, content: describeAll(app.getState())};
    };
    const {content} = await describe();
    controls.answerSparsely(true);
    const sparse = await describe();
    expect(sparse.content).toEqual(content);
    expect(await sparse.app.dispatch(leaveChannel(channel('budget')))).toEqual({data: true});
    expect(await sparse.app.dispatch(disableChannelCalls(planning))).toEqual({data: planning});
});
