import {expect, it} from 'vitest';
import {markChannelViewedAndRead} from '@/actions/channels/mark_channel_read';
import {postRemoved} from '@/actions/posts/action_creators';
import {deletePost as deleteOwnPost} from '@/actions/posts/delete_post';
import {getPostThread} from '@/actions/posts/loading/load_posts';
import {createPost} from '@/actions/posts/send_post';
import type {PostRecord} from '@/model/posts/types';
import {serializeLocalData} from '@/store/persistence/local_data';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getDraftForChannel} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';
import {byName} from '../../../server/chat/by_name';
import {getMember} from '../../../server/chat/rules/channels/channel_access';
import {createPost as createOnServer, deletePost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {openWindow} from '../../../test/support/test_app';
import {resumeUnsent} from './resume_unsent';
import {saveDraft} from './save_draft';

const chat = await startChat();

async function openThread() {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const root = createOnServer(chat.chat, byName(chat.chat).user('ben'), {
        channel_id: ada.channelId,
        message: 'Who comes?',
    });
    await ada.dispatch(getPostThread(root.id));
    return {ada, root};
}

it.each<[string, (root: PostRecord) => Thunk<unknown>]>([
    [
        'was deleted while the app was closed',
        root => {
            deletePost(chat.chat, root);
            return resumeUnsent();
        },
    ],
    [
        'was deleted and is not stored',
        root => dispatch => {
            deletePost(chat.chat, root);
            dispatch(postRemoved(root));
            return dispatch(resumeUnsent());
        },
    ],
    ['is deleted by the user', deleteOwnPost],
])('returns replies to the channel if their thread %s', async (_, deleteThread) => {
    const {ada, root} = await openThread();
    const {channelId, dispatch, getState} = ada;
    chat.controls.fail('POST /posts', 503);
    await dispatch(createPost({channel_id: channelId, root_id: root.id, message: 'I do.'}));
    dispatch(saveDraft({channelId, rootId: root.id}, 'And Cleo, too.'));

    await dispatch(deleteThread(root));
    await expect
        .poll(() => getDraftForChannel(getState(), channelId).draft?.split('\n').sort())
        .toEqual(['And Cleo, too.', 'I do.']);
    expect(ada.getMessages()).not.toContain('I do.');
});

it('stores a reply until it is sent or returned, though its thread is deleted', async () => {
    const {ada, root} = await openThread();
    const {channelId, dispatch, getState} = ada;
    chat.controls.hold('POST /posts');
    chat.controls.fail('POST /posts', 503);
    const sending = dispatch(createPost({channel_id: channelId, root_id: root.id, message: 'I do.'}));
    await dispatch(deleteOwnPost(root));
    expect([...serializeLocalData(getState()).values()].join()).toContain('I do.');
    chat.controls.release('POST /posts');
    await sending;
    expect(getDraftForChannel(getState(), channelId).draft).toBe('I do.');
    expect([...serializeLocalData(getState()).keys()].join()).not.toContain('unsentPosts');
});

it('keeps messages of a channel unread that is not open when the app sends to it after a restart', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {channelId} = ada;
    const {user} = byName(chat.chat);
    await ada.dispatch(markChannelViewedAndRead(channelId));
    chat.controls.fail('POST /posts', 503);
    await ada.dispatch(createPost({channel_id: channelId, message: 'On my way.'}));
    chat.controls.clearFaults();
    createOnServer(chat.chat, user('ben'), {channel_id: channelId, message: '@ada Which room?'});

    const restarted = await enterChannel(await openWindow(chat.url, ada), 'town-square');
    await restarted.dispatch(resumeUnsent());
    const posts = chat.chat.db.channelPosts.get(channelId)?.map(({message}) => message);
    expect(posts?.slice(-2)).toEqual(['@ada Which room?', 'On my way.']);
    await restarted.until(state => getMyChannelMember(state, channelId)?.mention_count === 1);
    expect(getMember(chat.chat, channelId, user('ada').id)).toMatchObject({mention_count: 1});
});

it.each([
    ['waits for the user if an earlier one fails again', 1, 1, false],
    ['waits for the user if an earlier one is too old to be sent again', 60, 0, false],
    ['is sent if the earlier one was written long before', 600, 0, true],
])('after a restart, a message %s', async (_, seconds, failures, isSent) => {
    const {channelId: channel_id, dispatch} = await enterChannel(await chat.signIn('ada'), 'planning');
    chat.controls.fail('POST /posts', 503, 2 + failures);
    await dispatch(createPost({channel_id, message: 'Monday?', create_at: Date.now() - seconds * 1000}));
    const message = `Or the day after? ${seconds}`;
    await dispatch(createPost({channel_id, message}));
    await dispatch(resumeUnsent());
    expect(chat.chat.db.channelPosts.get(channel_id)?.some(post => post.message === message)).toBe(isSent);
});
