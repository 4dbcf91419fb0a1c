/*
 * Checks the preference actions through a signed-in user and a test server. One test saves themes
 * and deletes those of single teams; the other feeds received preferences to the handler and
 * compares its result, the emitted event and the stored choice.
 */
import {expect, it} from 'vitest';
import {buildPreference} from '@/actions/users/preferences';
import {saveTheme} from '@/actions/users/theme';
import {THEMES} from '@/model/themes/themes';
import {getCollapsedThreadsPreference} from '@/store/selectors/settings/preferences';
import {startChat} from '../../../test/support/chat';
import {deleteTeamSpecificThemes, getMyPreferences, handleCRTPreferenceChange} from './preferences';

const chat = await startChat();

it('deletes the themes of single teams and keeps the one of all teams', async () => {
    const ada = await chat.signIn('ada');
    await ada.dispatch(saveTheme('', THEMES.denim));
    await ada.dispatch(saveTheme('t', THEMES.denim));
    await ada.dispatch(deleteTeamSpecificThemes());
    // Asks the server again rather than reading the store, so the test notices if the deletion
    // never got there.
    const {data} = await ada.dispatch(getMyPreferences());
    expect(data?.filter(({category}) => category === 'theme').map(({name}) => name)).toEqual(['']);
});

// The stored choice is `off` at the start, so only `on` for `collapsed_reply_threads` counts as a
// change. The last row has the value `on` as well, but under another name, and must be ignored.
it.each([
    ['another choice', 'collapsed_reply_threads', 'on', true],
    ['the current choice', 'collapsed_reply_threads', 'off', false],
    ['other preferences', 'name_format', 'on', false],
])('looks for a change of collapsed threads in %s', async (_, name, value, isChanged) => {
    const ada = await chat.signIn('ada');
    const announced: string[] = [];
    // Has to be registered before the dispatch, because the event is emitted while the action
    // runs.
    ada.events.on('crt_preference_changed', choice => announced.push(choice));
    const received = [buildPreference('display_settings', ada.getState().entities.users.currentUserId, name, value)];
    expect(await ada.dispatch(handleCRTPreferenceChange(received))).toEqual({data: isChanged});
    expect(announced).toEqual(isChanged ? [value] : []);
    // Without a change nothing may be stored, so the choice is still `off`.
    expect(getCollapsedThreadsPreference(ada.getState())).toBe(isChanged ? value : 'off');
});
