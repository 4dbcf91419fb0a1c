import {AppsMixin} from './apps';
import {BotsMixin} from './bots';
import {CallsMixin} from './calls';
import {CategoriesMixin} from './categories';
import {ChannelMembersMixin} from './channel_members';
import {ChannelsMixin} from './channels';
import {ClientCore, type ClientEnvironment} from './core';
import {EmojisMixin} from './emojis';
import {FilesMixin} from './files';
import {GeneralMixin} from './general';
import {GroupsMixin} from './groups';
import {IntegrationsMixin} from './integrations';
import {PostsMixin} from './posts';
import {PreferencesMixin} from './preferences';
import {ProfilesMixin} from './profiles';
import {ReactionsMixin} from './reactions';
import {resourceRoutes} from './routes';
import {SessionsMixin} from './sessions';
import {SharedChannelsMixin} from './shared_channels';
import {StatusesMixin} from './statuses';
import {TeamsMixin} from './teams';
import {TermsOfServiceMixin} from './terms_of_service';
import {ThreadsMixin} from './threads';
import {UsersMixin} from './users';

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
        ...AppsMixin(api),
        ...BotsMixin(api),
        ...CallsMixin(api),
        ...CategoriesMixin(api),
        ...ChannelMembersMixin(api),
        ...ChannelsMixin(api),
        ...EmojisMixin(api),
        ...FilesMixin(api),
        ...GeneralMixin(api),
        ...GroupsMixin(api),
        ...IntegrationsMixin(api),
        ...PostsMixin(api),
        ...PreferencesMixin(api),
        ...ProfilesMixin(api),
        ...ReactionsMixin(api),
        ...SessionsMixin(api),
        ...SharedChannelsMixin(api),
        ...StatusesMixin(api),
        ...TeamsMixin(api),
        ...TermsOfServiceMixin(api),
        ...ThreadsMixin(api),
        ...UsersMixin(api),
    });
}
