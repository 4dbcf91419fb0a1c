import {expect, it} from 'vitest';
import {postRemoved} from '@/actions/posts/action_creators';
import {deletePost as deleteOwnPost} from '@/actions/posts/delete_post';
import {getPostThread} from '@/actions/posts/loading/load_posts';
import {createPost} from '@/actions/posts/send_post';
import type {PostRecord} from '@/model/posts/types';
import {serializeLocalData} from '@/store/persistence/local_data';
import {getDraftForChannel} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';
import {byName} from '../../../server/chat/by_name';
import {createPost as createOnServer, deletePost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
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
