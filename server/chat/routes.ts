import type {Routes} from './http';
import {apps} from './routes/apps';
import {calls} from './routes/calls';
import {categories} from './routes/channels/categories';
import {channelLists} from './routes/channels/channel_lists';
import {channelMembers} from './routes/channels/channel_members';
import {channels} from './routes/channels/channels';
import {sharedChannels} from './routes/channels/shared_channels';
import {commands} from './routes/commands';
import {emojis} from './routes/emojis';
import {files, publicFiles} from './routes/files';
import {groups} from './routes/groups';
import {postLists} from './routes/posts/post_lists';
import {posts} from './routes/posts/posts';
import {reactions} from './routes/posts/reactions';
import {search} from './routes/posts/search';
import {threads} from './routes/posts/threads';
import {publicSystem, system} from './routes/system';
import {teams} from './routes/teams';
import {bots} from './routes/users/bots';
import {pictures, publicPictures} from './routes/users/pictures';
import {preferences} from './routes/users/preferences';
import {signIn} from './routes/users/sign_in';
import {singleSignOn} from './routes/users/single_sign_on';
import {statuses} from './routes/users/statuses';
import {users} from './routes/users/users';

/** HTML pages, whose paths begin at the root. */
export const pages: Routes[] = [singleSignOn];

/** Routes that need no session. */
export const publicRoutes: Routes[] = [publicSystem, publicPictures, publicFiles, signIn];

/** Routes for signed-in users. */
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

/** Routes below "/plugins" instead of "/api/v4". */
export const pluginRoutes: Routes[] = [apps, calls];
