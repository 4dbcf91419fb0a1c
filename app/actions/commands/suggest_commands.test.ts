import {expect, it, vi} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {suggestCommands} from './suggest_commands';

const chat = await startChat();

it('fetches the commands once, also when none matches', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ask = vi.spyOn(ada.client, 'getAutocompleteCommandsList');
    const type = async (line: string) => {
        let names: string[] = [];
        for await (const suggestions of ada.dispatch(suggestCommands(line, {...ada, rootId: ''}))) {
            names = suggestions.map(({Complete}) => Complete);
        }
        return names;
    };
    expect(await type('/shr')).toEqual(['shrug']);
    expect(await type('/shrx')).toEqual([]);
    expect(await type('/shrxy')).toEqual([]);
    expect(ask).toHaveBeenCalledTimes(1);
});
