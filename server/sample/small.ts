import type {Chat} from '../chat/chat';
import {joinChannel} from '../chat/rules/channels/channel_members';
import {createChannel} from '../chat/rules/channels/channels';
import {createDirectChannel, createGroupChannel} from '../chat/rules/channels/conversations';
import {viewChannel} from '../chat/rules/channels/reading';
import {createPost} from '../chat/rules/posts/posts';
import {createTeam, joinTeam} from '../chat/rules/teams';
import {savePreferences} from '../chat/rules/users/preferences';
import {createUser} from '../chat/rules/users/users';
import {createGardenApp} from './garden/garden';
import {createChatWithHistory, DAY_MS, HOUR_MS, MINUTE_MS, type SampleOptions} from './history';

/** The password of all users. */
export const PASSWORD = 'secret';

/**
 * Creates a small chat for tests.
 *
 * - Ada is an administrator, Ben a regular user, and Gil a guest in one channel.
 * - Cleo has multi-factor authentication with the token "123456", and Lena is a user of an LDAP directory.
 * - Dora's account is deactivated.
 * - Ada and Ben are in both teams, Alpha and Beta. Cleo and Gil are only in Alpha.
 * - Ada has read everything except for Ben's last two posts. The second one mentions her.
 * - The app of `createGardenApp` is installed.
 */
export const smallChat = (options: SampleOptions): Chat =>
    createChatWithHistory(options, (chat, goTo) => {
        chat.apps.push(createGardenApp());
        const addUser = (username: string, first_name: string, last_name: string, more = {}) =>
            createUser(chat, {username, password: PASSWORD, first_name, last_name, ...more});

        goTo(30 * DAY_MS);
        const ada = addUser('ada', 'Ada', 'Kern', {roles: 'system_user system_admin'});
        const ben = addUser('ben', 'Ben', 'Ortiz');
        const cleo = addUser('cleo', 'Cleo', 'Marsh', {mfaToken: '123456'});
        const gil = addUser('gil', 'Gil', 'Tan', {roles: 'system_guest'});

        addUser('dora', 'Dora', 'Lind', {delete_at: chat.now()});
        addUser('lena', 'Lena', 'Roth', {auth_service: 'ldap'});

        const alpha = createTeam(chat, ada, {name: 'alpha', display_name: 'Alpha'});
        const beta = createTeam(chat, ada, {name: 'beta', display_name: 'Beta', allow_open_invite: false});
        joinTeam(chat, ben, alpha);
        joinTeam(chat, ben, beta);
        joinTeam(chat, cleo, alpha);
        joinTeam(chat, gil, alpha);

        const inAlpha = {team_id: alpha.id};
        const planning = createChannel(chat, ada, {...inAlpha, type: 'O', name: 'planning', display_name: 'Planning'});
        const budget = createChannel(chat, ada, {...inAlpha, type: 'P', name: 'budget', display_name: 'Budget'});
        createChannel(chat, ben, {...inAlpha, type: 'O', name: 'books', display_name: 'Books'});
        joinChannel(chat, ben, planning);
        joinChannel(chat, gil, planning);
        joinChannel(chat, ben, budget);
        const direct = createDirectChannel(chat, ada, ben);
        savePreferences(chat, ada.id, [{category: 'direct_channel_show', name: ben.id, value: 'true'}]);
        savePreferences(chat, ben.id, [{category: 'direct_channel_show', name: ada.id, value: 'true'}]);
        createGroupChannel(chat, ada, [ben, cleo]);

        goTo(2 * HOUR_MS);
        const root = createPost(chat, ada, {channel_id: planning.id, message: 'Shall we meet on Monday?'});
        createPost(chat, ben, {channel_id: planning.id, root_id: root.id, message: 'Monday is fine.'});
        createPost(chat, ben, {channel_id: direct.id, message: 'Do you have a minute?'});
        createPost(chat, ada, {channel_id: direct.id, message: 'Of course.'});

        goTo(HOUR_MS);
        for (const channel of chat.db.channels.values()) {
            for (const userId of chat.db.channelMembers.get(channel.id)?.keys() ?? []) {
                const user = chat.db.users.get(userId);
                if (user) {
                    viewChannel(chat, user, channel);
                }
            }
        }

        goTo(10 * MINUTE_MS);
        createPost(chat, ben, {channel_id: planning.id, message: 'I booked the large room.'});
        createPost(chat, ben, {channel_id: planning.id, message: '@ada can you bring the plan?'});
    });
