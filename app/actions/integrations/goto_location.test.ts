/*
 * Follows links as a signed-in user on a chat server that is started once for all cases, and
 * checks the channel, screen or alert that results. Each case signs ada in and enters planning
 * first, a channel that none of the links leads to. Screens and alerts are read from module-level
 * objects, not from the user's store.
 */
import {expect, it} from 'vitest';
import {alerts} from '@/navigation/alert';
import {Navigation} from '@/navigation/service';
import {attendedScreen} from '@/navigation/state';
import {getCurrentChannel} from '@/store/selectors/channels';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {handleGotoLocation} from './goto_location';

const chat = await startChat();
/**
 * Returns the id of a text in place of the text, so an alert can be compared with the id itself.
 */
const formatText = (id: string) => id;
const group = [...chat.chat.db.channels.values()].find(({type}) => type === 'G');

it.each([
    ['/alpha/channels/books', 'Books'],
    ['/alpha/messages/@cleo', 'Cleo Marsh'],
    [`/alpha/messages/${group?.id}`, 'Ben Ortiz, Cleo Marsh'],
])('goes to the channel of %s', async (path, name) => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    expect(await ada.dispatch(handleGotoLocation(chat.url + path, formatText))).toEqual({data: true});
    // The action may resolve before the channel has been switched, so this waits for the store.
    await ada.until(state => getCurrentChannel(state)?.display_name === name);
});

it('shows what is no channel over the one that the user is in', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const follow = (path: string) => ada.dispatch(handleGotoLocation(path, formatText));
    const top = () => attendedScreen(Navigation.getState());
    await follow('/plugins/polls/new');
    expect(top()).toMatchObject({name: 'PluginInternal', passProps: {link: '/plugins/polls/new'}});
    for (const message of ['Monday is fine.', 'Shall we meet on Monday?']) {
        const {id} = ada.find(message);
        await follow(`/_redirect/pl/${id}`);
        expect(top()).toMatchObject({name: 'Permalink', passProps: {focusedPostId: id}});
    }
    // Two messages were followed, yet one layer starts with a permalink: the second link must not
    // stack another layer on the first.
    expect(Navigation.getState().layers.filter(({screens}) => screens[0]?.name === 'Permalink')).toHaveLength(1);
});

it.each([
    ['/alpha/messages/@nobody', 'mobile.server_link.unreachable_user.error'],
    ['/alpha/messages/nowhere', 'mobile.server_link.unreachable_channel.error'],
])('says that %s leads nowhere', async (path, text) => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    expect(await ada.dispatch(handleGotoLocation(path, formatText))).toEqual({data: false});
    expect(alerts.first()?.item.text).toBe(text);
    // The next case reads the first alert again and would find this text if it stayed in the
    // queue.
    alerts.removeFirst();
    expect(getCurrentChannel(ada.getState())?.name).toBe('planning');
});
