/*
 * Follows one request state through a failed post, a reset and a successful post, so the steps
 * depend on their order.
 */
import {expect, it} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {createPostImmediately, resetCreatePostRequest} from './send_post';

const {controls, signIn} = await startChat();

it('returns a post that was sent immediately, and removes one that failed', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const before = ada.getMessages();
    const send = (message: string) => ada.dispatch(createPostImmediately({channel_id: ada.channelId, message}));
    controls.fail('POST /posts', 503);
    expect((await send('Lost')).error).toBeTruthy();
    // The list must be the same as before the attempt: the failed post may not linger as a pending
    // one.
    expect(ada.getMessages()).toEqual(before);
    // The failure stays recorded after the post is gone, until the reset below.
    expect(ada.getState().requests.posts.createPost.status).toBe('failure');
    ada.dispatch(resetCreatePostRequest());
    expect(ada.getState().requests.posts.createPost.status).toBe('not_started');
    expect((await send('Sent')).data?.message).toBe('Sent');
    expect(ada.getMessages()).toEqual(['Sent', ...before]);
});
