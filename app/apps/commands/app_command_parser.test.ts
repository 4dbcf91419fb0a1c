/*
 * Runs slash commands of the `garden` app through the parser: recognising them, composing calls,
 * reporting errors and suggesting continuations. The tests share one parser and one store, so a
 * test that moves the parser to another place has to move it back. One test calls the steps behind
 * `composeCallFromCommand` directly, to give a command a form of its own.
 */
import {expect, it} from 'vitest';
import {fetchAppBindings} from '@/apps/fetch_bindings';
import type {ChannelRecord} from '@/model/channels/types';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {AppCommandParser} from './app_command_parser';
import {addDefaultAndReadOnlyValues} from './defaults';
import {expandOptions} from './expand_options';
import {parseCommand} from './parse_command';

const chat = await startChat();
const ada = await enterChannel(await chat.signIn('ada'), 'planning');
const adaId = getCurrentUserId(ada.getState());
// The parser takes its commands from the bindings in the store, so they have to be loaded before
// the first test.
await ada.dispatch(fetchAppBindings(adaId, ada.channelId));
const place = {channelId: ada.channelId, teamId: ada.teamId, rootId: ''};
const parser = new AppCommandParser(ada, place);

it('recognises app commands', () => {
    // Case is ignored, but the space after the command word is required: `/GARDEN ` counts, while
    // `/garden` and `/gardens x` do not.
    expect(
        ['/garden water', '/GARDEN ', '/garden', '/gardens x', '/me x'].map(text => parser.isAppCommand(text)),
    ).toEqual([true, true, false, false, false]);
    // Here the comparison runs the other way: the command has to start with the typed text, so
    // anything typed after the command word leaves no match.
    expect(parser.getSuggestionsBase('/Gar')).toMatchObject([{Complete: 'garden', Suggestion: '/garden'}]);
    expect(parser.getSuggestionsBase('/garden x')).toEqual([]);
    // A thread has bindings of its own only if they were loaded for its channel. Otherwise the
    // channel's commands apply, as they do here.
    parser.setChannelContext(place.channelId, place.teamId, ada.find('Monday is fine.').root_id);
    expect(parser.isAppCommand('/garden water')).toBe(true);
    parser.setChannelContext(place.channelId, place.teamId);
});

it('adds defaults and resolves users, channels and options', async () => {
    // `4` fills `greenhouse` by position, and a flag without a value becomes `true`. The omitted
    // `amount` first gets its default as the text `enough`, which is then replaced by the whole
    // option.
    const {call} = await parser.composeCallFromCommand('/garden water 4 --quietly');
    expect(call).toMatchObject({
        path: '/water',
        context: {app_id: 'garden', location: '/command/garden/water', channel_id: ada.channelId, team_id: ada.teamId},
        values: {greenhouse: '4', quietly: 'true', amount: {label: 'enough', value: 'enough'}},
        raw_command: '/garden water 4 --quietly',
    });
    // The line break has to go before parsing, or it would become part of the channel name.
    const order = await parser.composeCallFromCommand('/garden order beans 5 --grower @ben --channel ~books\n');
    expect(order.call?.values).toMatchObject({grower: {label: 'ben'}, channel: {label: 'Books'}});
});

it('finds a channel by its name in the team, and the default channel of a field in any', async () => {
    // The copy keeps the name `planning`, so two teams now have a channel of that name.
    const channel = {...getAllChannels(ada.getState())[ada.channelId], id: 'elsewhere', team_id: 'another'};
    ada.dispatch({type: 'RECEIVED_CHANNEL', data: channel as ChannelRecord});
    const command = await ada.dispatch(parseCommand('/garden water 4', place));
    const value = {label: '', value: channel.id};
    command.form = {fields: [{name: 'channel', type: 'channel', value}]};
    await ada.dispatch(addDefaultAndReadOnlyValues(command));
    const expected = {values: {channel: {value: channel.id}}};
    // The default was added as the id `elsewhere`, which matches in any team, even though
    // `ada.teamId` is passed.
    expect(await ada.dispatch(expandOptions(command, ada.teamId))).toMatchObject(expected);
    // A name matches in both teams, so the team that is passed decides between the two channels.
    command.values = {channel: '~planning'};
    expect(await ada.dispatch(expandOptions(command, channel.team_id))).toMatchObject(expected);
});

// Parsing errors are reported before missing fields: the last command also lacks `greenhouse`, but
// only its unknown flag is named. Unknown options, users and channels are looked up last.
it.each([
    ['/garden water', 'Required fields missing: `greenhouse`.'],
    ['/garden water 4 --amount all', 'Unknown option for field `amount`: `all`.'],
    ['/garden order beans 5 --grower nobody', 'Unknown user for field `grower`: `nobody`.'],
    ['/garden order beans 5 --channel nowhere', 'Unknown channel for field `channel`: `nowhere`.'],
    ['/garden water --slowly', 'Parsing error: Command does not accept flag `slowly`.'],
])('reports the error in %s', async (text, errorMessage) => {
    expect(await parser.composeCallFromCommand(text)).toEqual({errorMessage});
});

// Completions keep what was typed, including a long dash before a flag. The quote around an option
// is closed, but the one around free text stays open after a completed user name.
it.each([
    ['/garden m', ['garden map', 'garden menus']],
    ['/garden trouble lo', ['garden trouble locked']],
    ['/garden water ', ['garden water']],
    ['/garden water 4 ', ['garden water 4 --amount', 'garden water 4 --quietly']],
    ['/garden water 4 -a', ['garden water 4 --amount']],
    ['/garden water 4 --q', ['garden water 4 --quietly']],
    ['/garden water 4 —am', ['garden water 4 —amount']],
    ['/garden water 4 --amount ', ['little', 'enough', 'plenty'].map(amount => `garden water 4 --amount ${amount}`)],
    ['/garden water 4 --amount "p', ['garden water 4 --amount "plenty"']],
    ['/garden water 4 --quietly f', ['garden water 4 --quietly false']],
    ['/garden water "for @be', ['garden water "for @ben']],
    ['/garden order beans 5 --supplier aar', ['garden order beans 5 --supplier aarhus_seeds']],
    ['/garden order beans 5 --grower b', ['garden order beans 5 --grower @ben']],
    ['/garden order beans 5 --channel ~bo', ['garden order beans 5 --channel ~books']],
    ['/garden nothing', ['garden']],
])('suggests continuations of "%s"', async (text, lines) => {
    expect((await parser.getSuggestions(text)).map(({Complete}) => Complete)).toEqual(lines);
});
