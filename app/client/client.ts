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
 * Creates the client for the server's API. It holds one user's session, and has a method for each operation. The
 * operations are in one file for each resource; start with core.ts, which sends the requests. Parameters that are sent
 * under their own names keep the server's spelling, such as `login_id`.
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
