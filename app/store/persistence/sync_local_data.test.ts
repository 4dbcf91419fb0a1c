/*
 * Runs several stores over one in-memory IndexedDB, each acting as a browser tab, and checks what
 * reaches the others through the device. Each tab signs in the same user, changes a draft or posts
 * by dispatching actions, and is judged by its own store. Nothing empties the database between
 * tests, so a later test starts with what an earlier one stored.
 */
import 'fake-indexeddb/auto';
import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import type {Services} from '@/services';
import {Emitter} from '@/utils/emitter';
import {user} from '../../../test/support/channels';
import {configureStore, waitForHydration} from '../store';
import {createKeyValueStorageAdapter} from './storage_adapter';

/**
 * As it stands, this is the post after the answer. With the id 'pending' it becomes the unsent
 * copy, tied to it by the same pending_post_id.
 */
const POST: PostRecord = {
    id: 'sent',
    pending_post_id: 'pending',
    channel_id: 'town',
    user_id: 'me',
    root_id: '',
    message: 'Hello!',
    type: '',
    props: {},
    create_at: 1,
    update_at: 1,
    edit_at: 0,
    delete_at: 0,
};

/** Opens a tab of the same device. */
async function openTab() {
    const services = {events: new Emitter()} as Services;
    const {store} = configureStore(await createKeyValueStorageAdapter(), services);
    await new Promise<void>(resolve => waitForHydration(store, resolve));
    store.dispatch({type: 'RECEIVED_ME', data: user('me')});
    return {
        receive: (post: Partial<PostRecord>) =>
            store.dispatch({
                type: 'RECEIVED_NEW_POST',
                data: {...POST, ...post},
                features: {collapsedThreadsEnabled: false},
            }),
        getPostIds: () => [...store.getState().entities.posts.posts.keys()],
        write: (draft: string) => store.dispatch({type: 'POST_DRAFT_CHANGED', channelId: 'town', draft}),
        // Sorted, so that the tests check which lines survive a merge, not their order.
        getLines: () => store.getState().views.channel.drafts.town?.draft?.split('\n').sort(),
    };
}

it('keeps what two tabs write into a draft at the same time', async () => {
    const tabs = [await openTab(), await openTab()] as const;
    const getLines = () => tabs.map(tab => tab.getLines());
    tabs[0].write('I do.');
    await expect.poll(getLines).toEqual([['I do.'], ['I do.']]);
    tabs[0].write('Me, too.\nI do.');
    tabs[1].write('Not today.\nI do.');
    const all = ['I do.', 'Me, too.', 'Not today.'];
    await expect.poll(getLines).toEqual([all, all]);
    tabs[1].write('I');
    await expect.poll(getLines).toEqual([['I'], ['I']]);
    // The first tab sends the text.
    tabs[0].write('');
    // Both tabs start from 'I': one removes that line, the other adds 'Maybe.', and both edits
    // count, so just 'Maybe.' is left.
    tabs[1].write('Maybe.\nI');
    await expect.poll(getLines).toEqual([['Maybe.'], ['Maybe.']]);
});

it('shows no failed copy of a message whose tab was closed before the answer arrived', async () => {
    const [closed, open] = [await openTab(), await openTab()];
    open.receive({});
    closed.receive({id: 'pending', failed: true});
    // An ignored post leaves nothing to wait for, so the draft written after it serves as the
    // signal.
    closed.write('Anyone?');
    await expect.poll(open.getLines).toEqual(['Anyone?']);
    expect(open.getPostIds()).toEqual(['sent']);
});

it('keeps a message that is being sent while a new tab sends it again', async () => {
    const [sending, opened] = [await openTab(), await openTab()];
    sending.receive({id: 'pending'});
    opened.receive({id: 'pending', failed: true});
    opened.write('Anyone?');
    await expect.poll(sending.getLines).toEqual(['Anyone?']);
    opened.receive({});
    opened.write('Hello?');
    await expect.poll(sending.getLines).toEqual(['Hello?']);
    // The answer was dispatched in the other tab alone, so this one still holds its pending post.
    expect(sending.getPostIds()).toEqual(['pending']);
});
