import {appOperations} from './apps';
import {botOperations} from './bots';
import {callOperations} from './calls';
import {categoryOperations} from './categories';
import {channelMemberOperations} from './channel_members';
import {channelOperations} from './channels';
import {ClientCore, type ClientEnvironment} from './core';
import {emojiOperations} from './emojis';
import {fileOperations} from './files';
import {generalOperations} from './general';
import {groupOperations} from './groups';
import {integrationOperations} from './integrations';
import {postOperations} from './posts';
import {preferenceOperations} from './preferences';
import {profileOperations} from './profiles';
import {reactionOperations} from './reactions';
import {resourceRoutes} from './routes';
import {sessionOperations} from './sessions';
import {sharedChannelOperations} from './shared_channels';
import {statusOperations} from './statuses';
import {teamOperations} from './teams';
import {termsOfServiceOperations} from './terms_of_service';
import {threadOperations} from './threads';
import {userOperations} from './users';

export type Client = ReturnType<typeof createClient>;

/*
 * This folder talks to the server. The client for the HTTP API has one method for each operation, in one file for
 * each resource. Start with core.ts, which sends the requests. The websocket client, which receives events and
 * reconnects, is in websocket_client.ts.
 */

/**
 * Creates the client for the server's HTTP API. It keeps the session of one user. Parameters that are sent under
 * their own names are spelled as on the server, such as `login_id`.
 */
export function createClient(environment: Partial<ClientEnvironment> = {}) {
    const api = new ClientCore(environment);
    return Object.assign(api, {
        ...resourceRoutes(api),
        ...appOperations(api),
        ...botOperations(api),
        ...callOperations(api),
        ...categoryOperations(api),
        ...channelMemberOperations(api),
        ...channelOperations(api),
        ...emojiOperations(api),
        ...fileOperations(api),
        ...generalOperations(api),
        ...groupOperations(api),
        ...integrationOperations(api),
        ...postOperations(api),
        ...preferenceOperations(api),
        ...profileOperations(api),
        ...reactionOperations(api),
        ...sessionOperations(api),
        ...sharedChannelOperations(api),
        ...statusOperations(api),
        ...teamOperations(api),
        ...termsOfServiceOperations(api),
        ...threadOperations(api),
        ...userOperations(api),
    });
}
