/*
 * Checks which conversations the sidebar must show again and whose profiles it must load. The
 * first test calls the two prepare functions on a state built by hand; the others load a team's
 * channels from a chat server of their own and watch the store, the saved preferences and the
 * requests.
 */
import {expect, it} from 'vitest';
import {loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import {buildPreference} from '@/actions/users/preferences';
import {Preferences} from '@/model/settings/preferences';
import {get} from '@/store/selectors/settings/preferences';
import {getStatusForUserId, getUser} from '@/store/selectors/users/users';
import {byName} from '../../../server/chat/by_name';
import {createDirectChannel, createGroupChannel} from '../../../server/chat/rules/channels/conversations';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {getPreference, savePreferences} from '../../../server/chat/rules/users/preferences';
import {channel, member, signedIn} from '../../../test/support/channels';
import {startChat} from '../../../test/support/chat';
import {watchTraffic} from '../../../test/support/traffic';
import {prepareDirectChannelSidebar, prepareGroupChannelSidebar} from './load_direct_messages';

const {CATEGORY_DIRECT_CHANNEL_SHOW, CATEGORY_GROUP_CHANNEL_SHOW} = Preferences;
/**
 * The name joins both user ids, and from it the code works out that ben is the other user for me.
 */
const direct = channel('direct', 'D', {name: 'ben__me'});
const group = channel('group', 'G');

interface Conversation {
    isShown?: boolean;
    unread?: number;
    mentions?: number;
    knownIds?: string[];
}

// The expected pair tells whether preferences are to be saved and whether profiles are missing. In
// the last row the mention makes a hidden conversation count as needed: it is not visible, so a
// preference is saved, and ben is not among the known ids, so his profile is missing. The row has
// a mention, not just an unread post, because a direct channel reacts to mentions alone.
it.each<[string, Conversation, [isToBeShown: boolean, asksWhoIsIn: boolean]]>([
    ['shown', {isShown: true}, [false, true]],
    ['shown and known', {isShown: true, knownIds: ['ben']}, [false, false]],
    ['hidden', {}, [false, false]],
    ['hidden with a mention', {unread: 1, mentions: 1}, [true, true]],
])('finds the missing profiles and preferences of a conversation that is %s', (_, conversation, expected) => {
    const {isShown = false, unread, mentions, knownIds = []} = conversation;
    // Preference values are strings, so a hidden conversation has 'false' stored, not a missing
    // entry.
    const data = [
        buildPreference(CATEGORY_DIRECT_CHANNEL_SHOW, 'me', 'ben', String(isShown)),
        buildPreference(CATEGORY_GROUP_CHANNEL_SHOW, 'me', 'group', String(isShown)),
    ];
    const state = signedIn([direct, group], [], {type: 'RECEIVED_PREFERENCES', data});
    // Both kinds of channel must give the same answer for every row.
    for (const needs of [
        prepareDirectChannelSidebar(state, direct, member('direct', unread, mentions), knownIds),
        prepareGroupChannelSidebar(state, group, member('group', unread, mentions), knownIds),
    ]) {
        expect([needs.preferences.length > 0, needs.lacksProfiles]).toEqual(expected);
    }
});

it('shows a hidden conversation again when it has a new message', async () => {
    const {chat, signIn} = await startChat();
    const {user, channel} = byName(chat);
    const [ada, ben] = [user('ada').id, user('ben').id];
    const category = CATEGORY_DIRECT_CHANNEL_SHOW;
    savePreferences(chat, ada, [{category, name: ben, value: 'false'}]);
    // The ids are sorted because the channel's name does not depend on who started it. The text
    // mentions nobody, yet the channel returns only if `mention_count` is above 0, so the test
    // also relies on the server counting a direct message as a mention.
    createPost(chat, user('ben'), {channel_id: channel([ada, ben].sort().join('__')).id, message: 'Are you there?'});

    const app = await signIn('ada');
    await app.dispatch(loadChannelsForTeam(channel('planning').team_id));
    await app.until(state => getUser(state, ben) && getStatusForUserId(state, ben));
    // The store has the new value by now, but the save is not awaited, so the server's copy is
    // polled.
    expect(get(app.getState(), category, ben)).toBe('true');
    await expect.poll(() => getPreference(chat, ada, category, ben)).toBe('true');
});

it('loads the members of all conversations at once, even if these are unused and the first requests fail', async () => {
    const {chat, controls, signIn} = await startChat();
    controls.changeConfig({CloseUnusedDirectMessages: 'true'});
    const {user, channel} = byName(chat);
    const [ada, cleo, lena] = [user('ada'), user('cleo'), user('lena')];
    // Neither new conversation gets a post, so they are loaded without any unread message to call
    // for it.
    createDirectChannel(chat, ada, lena);
    const trio = createGroupChannel(chat, ada, [cleo, user('ben')]);
    savePreferences(chat, ada.id, [
        {category: CATEGORY_DIRECT_CHANNEL_SHOW, name: lena.id, value: 'true'},
        {category: CATEGORY_GROUP_CHANNEL_SHOW, name: trio.id, value: 'true'},
    ]);
    const app = await signIn('ada');
    // Fails the request for the direct channels' users twice, so lena's profile arrives only if it
    // is tried a third time.
    controls.fail('POST /users/ids', 503, 2);
    const {take} = watchTraffic(app);
    await app.dispatch(loadChannelsForTeam(channel('planning').team_id));
    // Cleo stands for the group and lena for the direct channel. Polling is needed as the profiles
    // of unused groups are requested without waiting for them.
    await expect
        .poll(() => [cleo, lena].map(({id}) => getUser(app.getState(), id)?.username))
        .toEqual(['cleo', 'lena']);
    // A request for each conversation would delay the channel that the user opens.
    expect(take().requests).not.toContain('GET /users');
});
