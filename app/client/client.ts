import {apps} from './apps';
import {bots} from './bots';
import {calls} from './calls';
import {categories} from './categories';
import {channelMembers} from './channel_members';
import {channels} from './channels';
import {ClientCore, type ClientEnvironment} from './core';
import {emojis} from './emojis';
import {files} from './files';
import {general} from './general';
import {groups} from './groups';
import {integrations} from './integrations';
import {posts} from './posts';
import {preferences} from './preferences';
import {profiles} from './profiles';
import {reactions} from './reactions';
import {routes} from './routes';
import {sessions} from './sessions';
import {sharedChannels} from './shared_channels';
import {statuses} from './statuses';
import {teams} from './teams';
import {termsOfService} from './terms_of_service';
import {threads} from './threads';
import {users} from './users';

export type Client = ReturnType<typeof createClient>;

/**
 * One user's connection to one server, with every operation that the server has for the app. An operation's arguments
 * bear the server's own names where they go out under them.
 */
export function createClient(environment: Partial<ClientEnvironment> = {}) {
    const api = new ClientCore(environment);
    return Object.assign(api, {
        ...routes(api),
        ...apps(api),
        ...bots(api),
        ...calls(api),
        ...categories(api),
        ...channelMembers(api),
        ...channels(api),
        ...emojis(api),
        ...files(api),
        ...general(api),
        ...groups(api),
        ...integrations(api),
        ...posts(api),
        ...preferences(api),
        ...profiles(api),
        ...reactions(api),
        ...sessions(api),
        ...sharedChannels(api),
        ...statuses(api),
        ...teams(api),
        ...termsOfService(api),
        ...threads(api),
        ...users(api),
    });
}
