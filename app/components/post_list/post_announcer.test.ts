/*
 * Checks which items of a list count as newly arrived, and how a post is put into words for screen
 * readers. The first test drives the hook through its items alone, with plain strings as ids. The
 * others put posts into the store of a signed-in user and call the describing functions directly.
 */
import {useState} from 'react';
import {expect, it} from 'vitest';
import {receivedPost} from '@/actions/posts/action_creators';
import {useLoad} from '@/hooks/use_load';
import {getCurrentUserId} from '@/store/selectors/current';
import {byName} from '../../../server/chat/by_name';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {runHook} from '../../../test/support/run_hook';
import {describeNewPost, isNews} from './describe_new_post';
import {useArrivedItems} from './post_announcer';

const {chat, signIn} = await startChat();

/**
 * The hook looks up the status of the same load that `useLoad` is given, so both have to share
 * this object.
 */
const load = {key: 'list', run: async () => ({data: true})};

it('announces the posts that arrive in a loaded list, also the first one, and those above an unsent one', async () => {
    const ada = await signIn('ada');
    const getList = runHook(ada, () => {
        const [items, setItems] = useState<string[]>([]);
        return {setItems, status: useLoad(load).status, announced: useArrivedItems({items, load})};
    });
    // Items that change before the load is ready are taken as the opening of the list, and nothing
    // is announced.
    await expect.poll(() => getList()?.status).toBe('ready');
    getList().setItems(['first']);
    await expect.poll(() => getList().announced).toEqual(['first']);
    getList().setItems(['third', 'second', 'first']);
    await expect.poll(() => getList().announced).toEqual(['second', 'third']);
    const unsent = `${getCurrentUserId(ada.getState())}:1`;
    // The newest sent post is still the third, so this step announces nothing. With the fourth,
    // the two items before the third are new, and the unsent one is filtered out.
    getList().setItems([unsent, 'third', 'second', 'first']);
    getList().setItems([unsent, 'fourth', 'third', 'second', 'first']);
    await expect.poll(() => getList().announced).toEqual(['fourth']);
});

it('announces automatic replies and what only the user can see, but no other system message', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const {channelId, getState} = ada;
    const describe = (author: string, type: string) => {
        const post = {...createPost(chat, byName(chat).user(author), {channel_id: channelId, message: 'Away'}), type};
        ada.dispatch(receivedPost(post));
        // Gives false instead of a text when the post is no news, which the last expectation
        // relies on.
        return isNews(getState(), post) && describeNewPost(getState(), post);
    };
    expect(describe('ben', 'system_auto_responder')).toBe('Ben Ortiz: Away');
    expect(describe('ada', 'system_ephemeral')).toBe('System: Away');
    expect(describe('ben', 'system_join_channel')).toBe(false);
});

it('announces who started a call, as its post has no text', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const post = createPost(chat, byName(chat).user('ben'), {
        channel_id: ada.channelId,
        message: '',
        type: 'custom_calls',
    });
    ada.dispatch(receivedPost(await ada.client.getPost(post.id)));
    expect(describeNewPost(ada.getState(), post)).toBe('Ben Ortiz started a call');
});
