/*
 * Follows messages whose sending failed until they are sent again, returned to a draft or reported
 * to the user. The tests make `POST /posts` answer 503, which leaves a failed post in the store,
 * and then dispatch `resumeUnsent` as the app does after a start. The age of a post decides its
 * path: up to 30 seconds it is sent again, later it is only reported. Replies depend on their
 * thread as well, and go to the channel's draft if the thread was deleted.
 */
import {describe, expect, it} from 'vitest';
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
import {meanwhile} from '../../../test/support/meanwhile';
import {openWindow} from '../../../test/support/test_app';
import {resumeUnsent} from './resume_unsent';
import {saveDraft} from './save_draft';

const chat = await startChat();

async function openThread() {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    // Ben's post is created directly on the server, so Ada's store needs the load below to have
    // the thread.
    const root = createOnServer(chat.chat, byName(chat.chat).user('ben'), {
        channel_id: ada.channelId,
        message: 'Who comes?',
    });
    await ada.dispatch(getPostThread(root.id));
    return {ada, root};
}

// Each case deletes the thread in its own way and returns the thunk to dispatch. The first two
// delete it on the server and rely on `resumeUnsent` to find that out; the last one uses the
// user's own delete action.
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
            // Without the stored root post, the channel for the replies can only come from the
            // `channel_id` of the unsent reply.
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
    // `resumeUnsent` does not await the loading of threads, so the draft has to be polled. The
    // failed reply and the thread's draft are moved separately; sorting the lines makes the order
    // of these moves irrelevant.
    await expect
        .poll(() => getDraftForChannel(getState(), channelId).draft?.split('\n').sort())
        .toEqual(['And Cleo, too.', 'I do.']);
    expect(ada.getMessages()).not.toContain('I do.');
});

it('stores a reply until it is sent or returned, though its thread is deleted', async () => {
    const {ada, root} = await openThread();
    const {channelId, dispatch, getState} = ada;
    // The request is held first and fails only on release, so the thread is deleted while the
    // reply is still on its way.
    chat.controls.hold('POST /posts');
    chat.controls.fail('POST /posts', 503);
    const sending = dispatch(createPost({channel_id: channelId, root_id: root.id, message: 'I do.'}));
    await dispatch(deleteOwnPost(root));
    // At this point the reply is neither sent nor in a draft. If the stored data lacked it,
    // closing the app now would lose the text.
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
    // Clears the unread state first, so that the count of 1 below can only come from Ben's
    // mention.
    await ada.dispatch(markChannelViewedAndRead(channelId));
    chat.controls.fail('POST /posts', 503);
    await ada.dispatch(createPost({channel_id: channelId, message: 'On my way.'}));
    chat.controls.clearFaults();
    createOnServer(chat.chat, user('ben'), {channel_id: channelId, message: '@ada Which room?'});

    // The second window starts from Ada's data but opens another channel. Sending to "planning"
    // from there must not mark it as read, because the user has not seen Ben's question.
    const restarted = await enterChannel(await openWindow(chat.url, ada), 'town-square');
    await restarted.dispatch(resumeUnsent());
    const posts = chat.chat.db.channelPosts.get(channelId)?.map(({message}) => message);
    expect(posts?.slice(-2)).toEqual(['@ada Which room?', 'On my way.']);
    await expect.poll(() => getMember(chat.chat, channelId, user('ada').id).mention_count).toBe(1);
    await restarted.until(state => getMyChannelMember(state, channelId)?.mention_count === 1);
});

describe('after a restart', () => {
    // Takes the age in seconds for each message and lets exactly that many requests fail. An age
    // of 60 puts `create_at` a minute back, beyond the limit of 30 seconds; ages of 1 and 2 stay
    // within it.
    async function failToSend(ages: Record<string, number>) {
        const ada = await enterChannel(await chat.signIn('ada'), 'planning');
        chat.controls.fail('POST /posts', 503, Object.keys(ages).length);
        for (const [message, seconds] of Object.entries(ages)) {
            const create_at = Date.now() - seconds * 1000;
            await ada.dispatch(createPost({channel_id: ada.channelId, message, create_at}));
        }
        const isUnsent = (message: string) => ada.find(message).failed ?? false;
        return {...ada, findUnsent: () => Object.keys(ages).filter(isUnsent)};
    }

    it('sends recent messages, past a refused one, and tells the user once about older ones', async () => {
        const {dispatch, told, findUnsent} = await failToSend({'Monday?': 60, 'Or Tuesday?': 2, 'Or Wednesday?': 1});
        // Recent messages are sent oldest first, so this single failure hits "Or Tuesday?", and
        // "Or Wednesday?" still gets through. The second run sends "Or Tuesday?" too.
        chat.controls.fail('POST /posts', 503);
        await dispatch(resumeUnsent());
        expect(findUnsent()).toEqual(['Monday?', 'Or Tuesday?']);
        await dispatch(resumeUnsent());
        expect(findUnsent()).toEqual(['Monday?']);
        // One entry after two runs: the first report marks "Monday?" as reported, and the second
        // run skips it. The thread is empty because the message is not a reply.
        expect(told).toMatchObject([{values: {channelName: 'Planning', thread: ''}}]);
    });

    it('sends no message that has waited for others until the server may have forgotten it', async () => {
        const ada = await failToSend({'Is it raining?': 2, 'Or snowing?': 1});
        // Moves the client's clock while the first message is being sent. "Or snowing?" is one
        // second old and may be sent for another 29 seconds, so a jump of 30 seconds passes its
        // deadline while it waits for its turn.
        const passTime = () => {
            ada.client.environment.now = () => Date.now() + 30_000;
        };
        meanwhile(ada, passTime, '/posts');
        await ada.dispatch(resumeUnsent());
        expect(ada.findUnsent()).toEqual(['Or snowing?']);
    });

    it('does not tell the user about an older message that the server has', async () => {
        const ada = await failToSend({'Is anybody there?': 60});
        const {user} = byName(chat.chat);
        // Stands for a message that the server received although the app never got the answer. The
        // report loads the channel's posts before it checks which messages are still failed, so
        // this one drops out.
        createOnServer(chat.chat, user('ada'), {channel_id: ada.channelId, message: 'Is anybody there?'});
        await ada.dispatch(resumeUnsent());
        expect([ada.findUnsent(), ada.told]).toEqual([[], []]);
    });

    it('names the thread of an older reply, which the channel does not show', async () => {
        const {ada, root} = await openThread();
        const reply = {channel_id: ada.channelId, root_id: root.id, message: 'I do.', create_at: Date.now() - 60_000};
        chat.controls.fail('POST /posts', 503);
        await ada.dispatch(createPost(reply));
        // Drops what was told while the sending failed, so that the check sees only the notice
        // from `resumeUnsent`.
        ada.told.length = 0;
        await ada.dispatch(resumeUnsent());
        expect(ada.told).toMatchObject([{values: {channelName: 'Planning', thread: 'Who comes?'}}]);
    });
});
