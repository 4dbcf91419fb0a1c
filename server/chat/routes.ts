import type {Routes} from './http';
import {apps} from './routes/apps';
import {bots} from './routes/bots';
import {calls} from './routes/calls';
import {categories} from './routes/categories';
import {channelLists} from './routes/channel_lists';
import {channelMembers} from './routes/channel_members';
import {channels} from './routes/channels';
import {commands} from './routes/commands';
import {emojis} from './routes/emojis';
import {files, openFiles} from './routes/files';
import {groups} from './routes/groups';
import {openPictures, pictures} from './routes/pictures';
import {postLists} from './routes/post_lists';
import {posts} from './routes/posts';
import {preferences} from './routes/preferences';
import {reactions} from './routes/reactions';
import {search} from './routes/search';
import {sharedChannels} from './routes/shared_channels';
import {signIn} from './routes/sign_in';
import {singleSignOn} from './routes/single_sign_on';
import {statuses} from './routes/statuses';
import {openSystem, system} from './routes/system';
import {teams} from './routes/teams';
import {threads} from './routes/threads';
import {users} from './routes/users';

/** Pages for browsers, below the server's own address. */
export const pages: Routes[] = [singleSignOn];

/** Answer without a session. */
export const openRoutes: Routes[] = [openSystem, openPictures, openFiles, signIn];

export const routes: Routes[] = [
    users,
    pictures,
    statuses,
    preferences,
    teams,
    channels,
    channelLists,
    channelMembers,
    categories,
    posts,
    postLists,
    threads,
    reactions,
    files,
    search,
    emojis,
    groups,
    commands,
    bots,
    sharedChannels,
    system,
];

/** Below "/plugins" instead of "/api/v4". */
export const pluginRoutes: Routes[] = [apps, calls];
