/*
 * Runs the command requests as one user against the server that startChat provides, and checks
 * what ends up in the store. The steps build on each other: the suggestions that one step stores
 * are what the next has to replace.
 */
import {expect, it} from 'vitest';
import {refreshChannelWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {getAutocompleteCommandsList} from '@/store/selectors/commands';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {executeCommand, getAutocompleteCommands, getCommandAutocompleteSuggestions} from './commands';

const chat = await startChat();
const SUGGEST = 'GET /teams/:id/commands/autocomplete_suggestions';

it('suggests and runs commands', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {channelId, teamId} = ada;
    const place = {channel_id: channelId, team_id: teamId};
    await ada.dispatch(getAutocompleteCommands(teamId));
    expect(getAutocompleteCommandsList(ada.getState()).map(({trigger}) => trigger)).toContain('me');

    const suggest = (text: string) => ada.dispatch(getCommandAutocompleteSuggestions(text, teamId, place));
    const suggested = () =>
        ada.getState().entities.integrations.commandAutocompleteSuggestions.map(({Complete}) => Complete);
    chat.controls.delay(SUGGEST, 50);
    // Both requests are under way at once. Only the answer to "/join b", the later text, may be
    // stored, whichever arrives last.
    await Promise.all([suggest('/join '), suggest('/join b')]);
    expect(suggested()).toEqual(['join books']);
    chat.controls.fail(SUGGEST);
    // A failure for the latest text empties the stored list, so "join books" from the step before
    // must be gone.
    await suggest('/join bo');
    expect(suggested()).toEqual([]);

    expect(await ada.dispatch(executeCommand('/nothing', place))).toEqual({error: expect.anything()});
    await ada.dispatch(executeCommand('/me draws a plan', place));
    await ada.dispatch(refreshChannelWithRetry(channelId));
    expect(ada.getMessages()[0]).toBe('*draws a plan*');
});
