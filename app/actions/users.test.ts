/*
 * Checks the actions that load and change users, and the one that follows the device's time zone.
 * The tests sign in as the same user of one shared test chat and take the expected ids from its
 * database. They then compare the store, the callbacks or the calls of the client with what is
 * expected.
 */
import {expect, test, vi} from 'vitest';
import {getCurrentUser} from '@/store/selectors/current';
import type {UserTimezone} from '@/store/types/users';
import {startChat} from '../../test/support/chat';
import {autoUpdateTimezone} from './timezones';
import {
    autocompleteUsers,
    getMissingProfilesByIds,
    getProfilesInChannel,
    getProfilesNotInChannel,
    updateUser,
} from './users';

const chat = await startChat();
const {users, channels, teams} = chat.chat.db;
const idOf = (name: string) => [...users.values()].find(({username}) => username === name)?.id ?? '';
const planning = [...channels.values()].find(({name}) => name === 'planning')?.id ?? '';
const alpha = [...teams.values()].find(({name}) => name === 'alpha')?.id ?? '';

test('lists tell who is where, and never replace what the app knows of its own user', async () => {
    const ben = await chat.signIn('ben');
    // Signing in saves the time zone. If the answer came later, it would replace the user that is
    // stored below and the nickname with it.
    await ben.until(state => getCurrentUser(state)?.timezone?.automaticTimezone);
    // This nickname is just in the store and not on the server, so it is lost if a list overwrites
    // the signed-in user.
    const own = {...getCurrentUser(ben.getState()), nickname: 'known here'};
    ben.dispatch({type: 'RECEIVED_ME', data: own as never});
    const known = () => ben.getState().entities.users;

    await ben.dispatch(getProfilesInChannel(planning, 0));
    // The list includes ben himself: his id must be added although his record must stay.
    expect(known().profilesInChannel[planning]).toEqual(new Set(['ada', 'ben', 'gil'].map(idOf)));
    expect(known().profiles.get(idOf('gil'))?.username).toBe('gil');

    await ben.dispatch(getProfilesNotInChannel(alpha, planning, false, 0));
    expect(known().profilesNotInChannel[planning]).toEqual(new Set([idOf('cleo')]));
    // With `true`, the server's list lacks cleo, and her id must leave the set that the call
    // before had filled.
    await ben.dispatch(getProfilesNotInChannel(alpha, planning, true, 0));
    expect(known().profilesNotInChannel[planning]).toEqual(new Set());

    // The set is empty at this point, so cleo can be in it afterwards only through the
    // autocompletion.
    await ben.dispatch(autocompleteUsers('c', alpha, planning));
    expect(known().profilesNotInChannel[planning]).toEqual(new Set([idOf('cleo')]));
    expect(getCurrentUser(ben.getState())?.nickname).toBe('known here');
});

test('only users who are not known are fetched', async () => {
    const ben = await chat.signIn('ben');
    const fetch = vi.spyOn(ben.client, 'getProfilesByIds');
    const [known, unknown] = [idOf('ben'), idOf('ada')];
    // With nobody left to fetch, the result is an empty list and no request, which the count of
    // calls below confirms.
    expect(await ben.dispatch(getMissingProfilesByIds([known]))).toEqual({data: []});
    await ben.dispatch(getMissingProfilesByIds([known, unknown]));
    // One call in total, with two arguments: the ids without the known one, and empty options.
    expect(fetch.mock.calls).toEqual([[[unknown], {}]]);
});

test('a screen learns the id of what the server refuses', async () => {
    const ben = await chat.signIn('ben');
    chat.controls.fail('PUT /users/me/patch', 400, 1, 'name.taken');
    const [onSuccess, onError] = [vi.fn(), vi.fn()];
    await ben.dispatch(updateUser({username: 'ada'}, onSuccess, onError));
    expect(onSuccess).not.toHaveBeenCalled();
    expect(onError).toHaveBeenCalledWith(expect.objectContaining({id: 'name.taken', message: 'Failed.'}));
});

const zones = (useAutomaticTimezone: string, automaticTimezone: string): UserTimezone => ({
    useAutomaticTimezone,
    automaticTimezone,
    manualTimezone: 'Asia/Tokyo',
});

// The last column is the patch to be sent, or `undefined` if there must be none. In the first row
// only `automaticTimezone` changes, from Rome to Oslo, and the manual zone is sent along
// unchanged.
test.each([
    ['follows the device', zones('true', 'Europe/Rome'), {timezone: zones('true', 'Europe/Oslo')}],
    ['is there already', zones('true', 'Europe/Oslo'), undefined],
    ['chose a zone', zones('false', 'Europe/Rome'), undefined],
])('a device comes to Oslo, and its user %s', async (_what, timezone, patch) => {
    const ben = await chat.signIn('ben');
    const own = {...getCurrentUser(ben.getState()), timezone};
    ben.dispatch({type: 'RECEIVED_ME', data: own as never});
    // Calls made before this point are not counted.
    const save = vi.spyOn(ben.client, 'patchMe');
    await ben.dispatch(autoUpdateTimezone('Europe/Oslo'));
    expect(save.mock.calls).toEqual(patch ? [[patch]] : []);
});
