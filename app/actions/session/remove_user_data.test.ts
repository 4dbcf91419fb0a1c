/*
 * Checks what a reset leaves for the next user: a link that still waits for a sign-in, the
 * device's data, and no memory of the channel that the previous user had opened. The tests share
 * one server, and the second one changes users within the same app.
 */
import {expect, test} from 'vitest';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {openTeam as loadTeam} from '@/actions/teams/open_team';
import {selectTeam} from '@/actions/teams/switch_team';
import {byName} from '../../../server/chat/by_name';
import {getMember} from '../../../server/chat/rules/channels/channel_access';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {PASSWORD} from '../../../server/sample/small';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {openTeam} from '../../../test/support/open_team';
import {setDeepLinkURL} from './app_state';
import {login} from './login';
import {removeUserData, resetState} from './remove_user_data';

const chat = await startChat();
const {channel, user} = byName(chat.chat);

test('keeps a deep link until somebody signs in, and removes it when they sign out', async () => {
    const app = await chat.openApp();
    const getLink = () => app.getState().views.root.deepLinkURL;
    app.dispatch({type: 'DEVICE_TYPE_CHANGED', data: true});
    app.dispatch(setDeepLinkURL('/alpha/channels/books'));
    // Nobody is signed in, so `createFreshState` keeps the link. Ada's link below is dropped,
    // because her id is still in the store when the fresh state is built.
    await app.dispatch(resetState());
    expect(getLink()).toBe('/alpha/channels/books');
    expect(app.getState().device.isTablet).toBe(true);

    const ada = await chat.signIn('ada');
    ada.dispatch(setDeepLinkURL('/alpha/channels/books'));
    await ada.dispatch(removeUserData());
    expect(ada.getState().views.root.deepLinkURL).toBe('');
});

test('marks no channel as read for the next user before its messages are loaded', async () => {
    const app = await openTeam(chat, 'ada');
    const {id, team_id} = channel('town-square');
    await app.dispatch(handleSelectChannel(id));
    await app.dispatch(removeUserData());
    // Written after Ada has left, so that Ben has exactly one unread mention.
    createPost(chat.chat, user('ada'), {channel_id: id, message: '@ben, are you there?'});

    app.client.setUrl(chat.url);
    await app.dispatch(login('ben', PASSWORD));
    // Keeps the messages from loading while Ben opens the same team.
    chat.controls.fail('GET /channels/:id/posts', 500, 9);
    await app.dispatch(selectTeam(team_id));
    await app.dispatch(loadTeam(team_id));
    await connect(app);
    await app.settle();
    // The server would count 0 if the app had reported the channel as read.
    expect(getMember(chat.chat, id, user('ben').id).mention_count).toBe(1);
});
