/*
 * Checks that paging continues from the last loaded page of the open tab and not from the last id
 * in its list. The fake server holds back the response for the unread tab until the test has
 * returned to the tab with all threads, so that an older thread joins that list late.
 */
import {expect, it} from 'vitest';
import {handleViewingGlobalThreadsAll, handleViewingGlobalThreadsUnreads} from '@/actions/threads/threads_screen';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {runHook} from '../../../test/support/run_hook';
import {useFollowedThreads} from './use_followed_threads';

const chat = await startChat();

it('loads the next page of the open tab after a late response for the other one', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const [post] = ada.getState().entities.posts.posts.values();
    // Each thread gets a copy of one real post under its own id, so the ids in the list are the
    // names used here.
    const toThread = (id: string, last_reply_at: number) => ({
        ...{id, last_reply_at, reply_count: 1, last_viewed_at: 0, unread_replies: 1, unread_mentions: 0},
        ...{participants: [], post: {...post, id}},
    });
    const requests: Array<string | null> = [];
    let sendUnreads = () => {};
    const isSent = new Promise<void>(resolve => {
        sendUnreads = resolve;
    });
    ada.client.environment.fetch = async input => {
        const {searchParams} = new URL(String(input));
        const isUnreads = searchParams.get('unread') === 'true';
        requests.push(isUnreads ? 'unreads' : searchParams.get('before'));
        // Only a request for unread threads waits. For the others, this awaits `false` and goes
        // on.
        await (isUnreads && isSent);
        // The reply times 4, 3 and 1 put `old` at the end of the full list. The total of 9 keeps
        // the list of three incomplete, so there is a next page to ask for.
        const threads = isUnreads ? [toThread('old', 1)] : [toThread('newer', 4), toThread('new', 3)];
        return Response.json({threads, total: 9, total_unread_threads: 9, total_unread_mentions: 0});
    };

    const getThreads = runHook(ada, useFollowedThreads);
    await expect.poll(() => getThreads().status).toBe('ready');
    ada.dispatch(handleViewingGlobalThreadsUnreads());
    // The unread request has to be under way before the tab changes back, or there would be no
    // late response to test.
    await expect.poll(() => requests).toContain('unreads');
    ada.dispatch(handleViewingGlobalThreadsAll());
    await expect.poll(() => getThreads()).toMatchObject({isUnreads: false, status: 'ready'});
    sendUnreads();
    await expect.poll(() => getThreads().ids).toEqual(['newer', 'new', 'old']);
    getThreads().next.loadMore();
    // Asking for threads before `old` would skip those between the times 3 and 1.
    await expect.poll(() => requests.at(-1)).toBe('new');
});
