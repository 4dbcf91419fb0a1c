/*
 * Dispatches the profile actions as a signed-in user of a test chat server, then checks the users
 * and member lists in the store. `chat.chat` reaches the server's own data, which the tests use to
 * look up ids by name and to change users without the app taking part. The app learns of such a
 * change only through a later request or event.
 */
import {expect, test, vi} from 'vitest';
import {close as closeWebSocket} from '@/actions/live/close_connection';
import {followShownFields} from '@/actions/live/shown_fields';
import {loadConfig} from '@/actions/server/load_config';
import {getCurrentUser} from '@/store/selectors/current';
import {getUser} from '@/store/selectors/users/users';
import {getUserByUsername, updateUser} from '../../../server/chat/rules/users/users';
import {startChat} from '../../../test/support/chat';
import {
    autocompleteUsers,
    checkForModifiedUsers,
    getMissingProfilesByIds,
    getProfiles,
    getProfilesInChannel,
    getProfilesNotInChannel,
} from './profiles';

const chat = await startChat();
const {users, channels, teams} = chat.chat.db;
const idOf = (name: string) => [...users.values()].find(({username}) => username === name)?.id ?? '';
const planning = [...channels.values()].find(({name}) => name === 'planning')?.id ?? '';
const alpha = [...teams.values()].find(({name}) => name === 'alpha')?.id ?? '';

test('lists update the members of channels, but never the record of the signed-in user', async () => {
    const ben = await chat.signIn('ben');
    // Waits for the timezone to reach the user's own record, since a record arriving later could
    // overwrite the nickname set next.
    await ben.until(state => getCurrentUser(state)?.timezone?.automaticTimezone);
    const own = {...getCurrentUser(ben.getState()), nickname: 'known here'};
    // The server doesn't know this nickname. If a list stored ben's public profile over his own
    // record, it would be gone by the last check.
    ben.dispatch({type: 'RECEIVED_ME', data: own as never});
    const known = () => ben.getState().entities.users;

    await ben.dispatch(getProfilesInChannel(planning, 0));
    expect(known().profilesInChannel[planning]).toEqual(new Set(['ada', 'ben', 'gil'].map(idOf)));
    expect(known().profiles.get(idOf('gil'))?.username).toBe('gil');

    await ben.dispatch(getProfilesNotInChannel({teamId: alpha, channelId: planning, groupConstrained: false}, 0));
    expect(known().profilesNotInChannel[planning]).toEqual(new Set([idOf('cleo')]));
    // With `groupConstrained`, the answer replaces the list instead of adding to it, so an empty
    // one removes cleo. The autocompletion below must then add her again by itself.
    await ben.dispatch(getProfilesNotInChannel({teamId: alpha, channelId: planning, groupConstrained: true}, 0));
    expect(known().profilesNotInChannel[planning]).toEqual(new Set());

    await ben.dispatch(autocompleteUsers('c', alpha, planning));
    expect(known().profilesNotInChannel[planning]).toEqual(new Set([idOf('cleo')]));
    expect(getCurrentUser(ben.getState())?.nickname).toBe('known here');
});

test('removes direction marks from the names of people outside the channel', async () => {
    const cleo = getUserByUsername(chat.chat, 'cleo');
    // The name starts with a right-to-left override, which would display the letters as "Cleo".
    // Only the mark is removed; the letters keep their stored order.
    updateUser(chat.chat, cleo, {nickname: '\u202eoelC'});
    const ben = await chat.signIn('ben');
    await ben.dispatch(autocompleteUsers('cleo', alpha, planning));
    expect(ben.getState().entities.users.profiles.get(cleo.id)?.nickname).toBe('oelC');
});

test('loads only users who are not in the store', async () => {
    const ben = await chat.signIn('ben');
    const fetch = vi.spyOn(ben.client, 'getProfilesByIds');
    const [known, unknown] = [idOf('ben'), idOf('ada')];
    // The user's own record is in the store since signing in, so this call returns early. The spy
    // must therefore see a single request, for ada alone.
    expect(await ben.dispatch(getMissingProfilesByIds([known]))).toEqual({data: []});
    await ben.dispatch(getMissingProfilesByIds([known, unknown]));
    expect(fetch.mock.calls).toEqual([[[unknown], {}]]);
});

test('loads users who changed while offline, also when the clock of the device is fast', async () => {
    const ada = await chat.signIn('ada');
    // Puts the device ten minutes ahead. A disconnect time taken straight from this clock would
    // lie after ben's change, and the server would leave him out.
    ada.client.environment.now = () => Date.now() + 600_000;
    // `checkForModifiedUsers` asks only about stored users, so ben has to be loaded first.
    await ada.dispatch(getProfiles());
    ada.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: ada.client.now()});
    // Has to come before the change to ben, because the check asks for changes since the
    // connection was lost.
    ada.dispatch(closeWebSocket());
    const ben = getUserByUsername(chat.chat, 'ben');
    updateUser(chat.chat, ben, {nickname: 'Benny'});
    await ada.dispatch(checkForModifiedUsers());
    expect(getUser(ada.getState(), ben.id)?.nickname).toBe('Benny');
});

test('hides and shows the names of known users when the server does', async () => {
    const ben = await chat.signIn('ben');
    await ben.dispatch(getProfiles());
    followShownFields(ben);
    // The second pass starts with the name already blanked in the store, so 'Ada' can only come
    // back from the server.
    for (const [ShowFullName, name] of [
        ['false', ''],
        ['true', 'Ada'],
    ] as const) {
        chat.controls.changeConfig({ShowFullName});
        await ben.dispatch(loadConfig());
        await ben.until(state => getUser(state, idOf('ada'))?.first_name === name);
    }
});
