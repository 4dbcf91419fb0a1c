/*
 * Presses a button and chooses from a menu in the attachment of a message that another user has
 * posted. Both tests use the same post and the same signed-in user, so choices made in one stay in
 * the store.
 */
import {expect, it} from 'vitest';
import {getAllPosts, getPost} from '@/store/selectors/posts/posts';
import {byName} from '../../../server/chat/by_name';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {doPostAction, selectAttachmentMenuAction} from './attachment_actions';

const chat = await startChat();
const ada = await enterChannel(await chat.signIn('ada'), 'planning');
await connect(ada);
const actions = [
    {id: 'driver', name: 'Driver', type: 'select'},
    {id: 'details', name: 'Details', answer: 'Ring twice.'},
];
const draft = {channel_id: ada.channelId, message: 'A job', props: {attachments: [{actions}]}};
const {id} = createPost(chat.chat, byName(chat.chat).user('ben'), draft);
// The post is created on the server directly, so it has to reach Ada's store before the tests can
// use it.
await ada.until(state => getPost(state, id));

it('shows the last choice from a menu again after the server has refused another one', async () => {
    const getChoice = () => ada.getState().views.post.submittedMenuActions[id]?.driver?.text;
    const choose = (text: string) => ada.dispatch(selectAttachmentMenuAction(id, 'driver', text, text));
    chat.controls.fail('POST /posts/:id/actions/:id');
    await choose('Ben');
    // There was no earlier choice to go back to, so the menu is empty again. Cleo is then
    // accepted, and becomes the choice that returns when Ben is refused a second time.
    expect(getChoice()).toBeUndefined();
    await choose('Cleo');
    chat.controls.fail('POST /posts/:id/actions/:id');
    await choose('Ben');
    expect(getChoice()).toBe('Cleo');
});

it('does not scroll away from a button to its answer', async () => {
    const scrolled: string[] = [];
    ada.events.on('scroll-to-bottom', screen => scrolled.push(screen));
    await ada.dispatch(doPostAction(id, 'details'));
    // Waiting for the answer comes first, since an empty list would prove nothing before the post
    // has arrived.
    await ada.until(state => [...getAllPosts(state).values()].some(({message}) => message === 'Ring twice.'));
    expect(scrolled).toEqual([]);
});
