/*
 * Counts how often suggestCommands requests the command list while lines are typed in two teams.
 * The counts add up: one for the first team, two for the second, whose first request fails, and
 * two after the store is cleared.
 */
import {expect, it, vi} from 'vitest';
import {clearStore} from '@/actions/session/remove_user_data';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {suggestCommands} from './suggest_commands';

const chat = await startChat();

it('fetches the commands of a team once, also when none matches, but again after a failure or for another user', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    // Its trigger does not start with "shr", so the filter goes on to compare its display name.
    await ada.client.addCommand({team_id: ada.teamId, trigger: 'kettle', auto_complete: true});
    // Leaves out the command's name, which is empty.
    chat.controls.answerSparsely(true);
    const ask = vi.spyOn(ada.client, 'getAutocompleteCommandsList');
    const type = async (line: string, teamId = ada.teamId) => {
        let names: string[] = [];
        // Reads the generator to its end and keeps the last list, since stored commands may be
        // yielded before reloaded ones.
        for await (const suggestions of ada.dispatch(suggestCommands(line, {...ada, teamId, rootId: ''}))) {
            names = suggestions.map(({Complete}) => Complete);
        }
        return names;
    };
    expect(await type('/shr')).toEqual(['shrug']);
    expect(await type('/shrx')).toEqual([]);
    expect(await type('/shrxy')).toEqual([]);
    expect(ask).toHaveBeenCalledTimes(1);

    const betaId = byName(chat.chat).team('beta').id;
    chat.controls.fail('GET /teams/:id/commands/autocomplete');
    await type('/s', betaId);
    await type('/sh', betaId);
    await type('/shr', betaId);
    expect(ask).toHaveBeenCalledTimes(3);

    ada.dispatch(clearStore());
    // The empty store makes this line forget all fetch times, so the next one asks for beta again,
    // though some commands are known by then.
    await type('/shr');
    await type('/shr', betaId);
    expect(ask).toHaveBeenCalledTimes(5);
});
