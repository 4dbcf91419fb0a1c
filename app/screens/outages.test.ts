/*
 * Checks that loading recovers from an outage without any help from the user. The module first
 * fills one shared server, and `screens` pairs the hooks that load something with a check that it
 * has arrived. In each case, every entry gets its own app, which is opened and prepared with a
 * working network. Then the answers are cut off, the hooks run and the sockets drop. After a pause
 * the network returns, and the test polls until no check fails.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import {useEffect} from 'react';
import {expect, onTestFinished, test} from 'vitest';
import {getChannels, searchChannels} from '@/actions/channels/browse_channels';
import type {Load} from '@/actions/loads';
import {channelPosts, loadPostsIfNecessaryWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {loadLinkedPost} from '@/actions/posts/loading/load_linked_post';
import {olderPosts} from '@/actions/posts/loading/load_older_posts';
import {threadPosts} from '@/actions/posts/loading/load_posts';
import {getFlaggedPosts, getPinnedPosts} from '@/actions/search/saved_and_pinned';
import {getRecentMentions, searchPostsWithParams} from '@/actions/search/search_posts';
import {getTermsOfService} from '@/actions/session/account';
import {handleTeamChange} from '@/actions/teams/switch_team';
import {handleViewingGlobalThreadsScreen} from '@/actions/threads/threads_screen';
import {useFollowedThreads} from '@/components/global_threads/use_followed_threads';
import {useLoad} from '@/hooks/use_load';
import {useNextPage} from '@/hooks/use_next_page';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getPostIdsInChannel, makeGetPostIdsAroundPost, makeGetPostIdsForThread} from '@/store/selectors/posts/posts';
import {getCategoriesWithFilteredChannelIds} from '@/store/selectors/sidebar/categories';
import type {GlobalState} from '@/store/state';
import {byName} from '../../server/chat/by_name';
import {createChannel} from '../../server/chat/rules/channels/channels';
import {createPost, pinPost} from '../../server/chat/rules/posts/posts';
import {publishTerms} from '../../server/chat/rules/terms';
import {savePreferences} from '../../server/chat/rules/users/preferences';
import {startChat} from '../../test/support/chat';
import {connect} from '../../test/support/connect';
import {openTeam} from '../../test/support/open_team';
import {runHook} from '../../test/support/run_hook';
import type {TestApp} from '../../test/support/test_app';
import {useTeamLoad} from './channel/use_team_load';

const server = await startChat();
const {chat, controls} = server;
const {channel, team, user} = byName(chat);
const [alpha, beta] = [team('alpha').id, team('beta').id];
const [budget, planning] = [channel('budget').id, channel('planning').id];
const [ada, ben] = [user('ada'), user('ben')];

controls.changeConfig({CollapsedThreads: 'always_on', FeatureFlagAppsEnabled: 'false'});
publishTerms(chat, ada, 'Be kind.');
/**
 * The oldest of the 70 items. It is also pinned, saved and linked to, so several screens look for
 * this one post.
 */
const item = createPost(chat, ben, {channel_id: budget, message: 'Item 0'});
pinPost(chat, item, true);
savePreferences(chat, ada.id, [{category: 'flagged_post', name: item.id, value: 'true'}]);
let question = '';
// Runs 69 times. The check for 70 followed threads therefore also counts one that this loop
// doesn't create.
for (let index = 1; index < 70; index++) {
    createPost(chat, ben, {channel_id: budget, message: `Item ${index}`});
    createChannel(chat, ben, {team_id: alpha, type: 'O', name: `plot-${index}`, display_name: `Plot ${index}`});
    // After the loop, `question` holds the ID of the last question, which the thread screen opens.
    question = createPost(chat, ben, {channel_id: planning, message: `@ada, question ${index}?`}).id;
    createPost(chat, ada, {channel_id: planning, root_id: question, message: 'Yes.'});
}

function useOlderPosts() {
    // The IDs run from the newest post to the oldest, so the last one marks where the older posts
    // begin.
    const oldest = useSelector(state => getPostIdsInChannel(state, budget)?.at(-1)) ?? '';
    const {loadMore} = useNextPage(olderPosts(budget, oldest));
    // biome-ignore lint/correctness/useExhaustiveDependencies: the user scrolls once
    useEffect(loadMore, []);
}

function useAllThreads() {
    const threads = useFollowedThreads();
    // Without a dependency list, the effect runs after each render. A page that arrives renders
    // the hook again and so asks for the next one, until all threads are there.
    useEffect(threads.next.loadMore);
    return threads.ids;
}

function useAllChannels() {
    const {items, loadMore} = usePagedSearch({getPage: page => getChannels(alpha, page)});
    // Asks for page after page in the same way as `useAllThreads`.
    useEffect(loadMore);
    return items;
}

function useFoundChannels() {
    const search = (term: string) => searchChannels(alpha, term);
    // The term set below is the name of the last channel from the loop, and exactly one result is
    // expected.
    const {setTerm, results} = usePagedSearch({getPage: page => getChannels(alpha, page), search});
    // biome-ignore lint/correctness/useExhaustiveDependencies: the user types once
    useEffect(() => setTerm('plot-69'), []);
    return results;
}

/**
 * Describes one entry of `screens`. `isThere` takes its result as `never`, which lets each entry
 * declare the type that its own hook returns.
 */
interface Screen {
    /** Runs the hooks that load the data of the screen. */
    use: () => unknown;
    /** Whether all of the data is there. */
    isThere: (state: GlobalState, result: never) => unknown;
    /** Runs while there is a network. */
    prepare?: (app: TestApp) => unknown;
}

/**
 * Builds an entry for content that needs a single load. The fixed key can't clash, as each entry
 * runs in an app of its own.
 */
const load = (run: Load['run'], isThere: Screen['isThere']): Screen => ({
    use: () => useLoad({key: 'content', run}),
    isThere,
});
const getThread = makeGetPostIdsForThread();
const getNeighbours = makeGetPostIdsAroundPost();

const screens: Record<string, Screen> = {
    channel: {
        use: () => useLoad(channelPosts(budget)),
        // Any truthy value counts as complete. Posts that aren't loaded give undefined and an
        // empty channel gives 0, and both keep the test waiting.
        isThere: state => getPostIdsInChannel(state, budget)?.length,
    },
    'older posts': {
        prepare: ({dispatch}) => dispatch(loadPostsIfNecessaryWithRetry(budget)),
        use: useOlderPosts,
        // Looks for the oldest item, because a mere count would already be satisfied by the posts
        // that `prepare` has loaded.
        isThere: state => getPostIdsInChannel(state, budget)?.includes(item.id),
    },
    'first channel of a team': {
        prepare: ({dispatch}) => dispatch(handleTeamChange(beta)),
        use: () => useLoad(useTeamLoad()),
        // Being in the other team isn't enough: the current channel must be in the store and
        // belong to that team.
        isThere: state => getChannel(state, getCurrentChannelId(state))?.team_id === beta,
    },
    'drawer beside the followed threads': {
        prepare({dispatch}) {
            dispatch(handleViewingGlobalThreadsScreen());
            dispatch(handleTeamChange(beta));
        },
        use: () => useLoad(useTeamLoad()),
        // One category with a channel is enough here. The current channel doesn't matter beside
        // the threads.
        isThere: state => getCategoriesWithFilteredChannelIds(state).some(({channel_ids}) => channel_ids.length),
    },
    thread: {
        use: () => useLoad(threadPosts(question)),
        // The question and the one reply to it.
        isThere: state => getThread(state, question).length === 2,
    },
    'linked post': load(loadLinkedPost(item.id, 'alpha'), state =>
        getNeighbours(state, item.id, budget, {postsBeforeCount: 0, postsAfterCount: 10})?.includes(item.id),
    ),
    'followed threads, all pages': {use: useAllThreads, isThere: (_state, ids: string[]) => ids.length === 70},
    'channels to join, all pages': {use: useAllChannels, isThere: (_state, items: unknown[]) => items.length > 70},
    'channel search': {use: useFoundChannels, isThere: (_state, found?: unknown[]) => found?.length === 1},
    'message search': load(
        searchPostsWithParams(alpha, {terms: 'item'}),
        ({entities}) => entities.search.results.length,
    ),
    'saved messages': load(getFlaggedPosts(), ({entities}) => entities.search.flagged.length),
    'pinned messages': load(getPinnedPosts(budget), ({entities}) => entities.search.pinned[budget]?.length),
    'recent mentions': load(getRecentMentions(), ({entities}) => entities.search.results.length),
    'terms of service': load(getTermsOfService(), (_state, {data}: {data?: unknown}) => data),
};

/**
 * Cuts the network of an app after the given number of answers. Later requests reach the server, but their answers get
 * lost. With -1, no request is sent at all. The returned function brings the network back.
 */
function cutNetwork({client: {environment}}: TestApp, answers: number): () => void {
    // Remembers the function in use, which both sends the requests during the cut and is put back
    // afterwards.
    const {fetch: send = globalThis.fetch} = environment;
    let remaining = answers;
    environment.fetch = async (url, init) => {
        // The request is awaited before anything is counted, so the answers count in the order in
        // which they arrive. With 1, the first answer lowers `remaining` to 0 and passes, and the
        // second lowers it to -1 and is lost. With 0, the first is lost already, although the
        // server has handled the request.
        const response = answers < 0 ? undefined : await send(url, init);
        remaining -= 1;
        if (!response || remaining < 0) {
            // The standard `fetch` also rejects with a TypeError when the network fails, so the
            // app sees the usual kind of error.
            throw new TypeError('There is no network.');
        }
        return response;
    };
    return () => {
        environment.fetch = send;
    };
}

test.each([
    {moment: 'before the first request', answers: -1, connection: 'resumed'},
    {moment: 'before the first request', answers: -1, connection: 'new'},
    {moment: 'during the first request', answers: 0, connection: 'resumed'},
    {moment: 'during the first request', answers: 0, connection: 'new'},
    {moment: 'after the first answer', answers: 1, connection: 'resumed'},
    {moment: 'after the first answer', answers: 1, connection: 'new'},
    {moment: 'after two answers', answers: 2, connection: 'resumed'},
    {moment: 'after three answers', answers: 3, connection: 'resumed'},
    {moment: 'after four answers', answers: 4, connection: 'resumed'},
])('every screen is complete after a cut $moment and a $connection connection', async ({answers, connection}) => {
    const opened: Array<Screen & {name: string; app: TestApp}> = [];
    // One after another: on a busy machine, the first requests of all apps together would time out.
    for (const [name, screen] of Object.entries(screens)) {
        // An app of its own gives each screen a separate store. Data loaded for one screen can't
        // complete another.
        const app = await openTeam(server, 'ada');
        await connect(app);
        // Otherwise, the apps of earlier cases would reconnect and load everything again in each later one.
        onTestFinished(() => app.webSocket.close(true));
        // Has to come before the cut, since it loads what the user would have seen before the
        // outage.
        await screen.prepare?.(app);
        opened.push({name, app, ...screen});
    }
    // Set anew in each case, because the cases share the server. Both switches come before the
    // sockets drop, so that they already apply to the first attempt to reconnect.
    controls.refuseResuming(connection === 'new');
    controls.refuseSockets(true);
    const shown = opened.map(({name, app, use, isThere}) => {
        // The network is cut before the hooks run. Otherwise their first requests could still get
        // through, and the number of answers would be wrong.
        const restore = cutNetwork(app, answers);
        const getResult = runHook(app, use);
        // Reads the state and the result anew at each call, so that polling sees what has arrived
        // since.
        return {name, restore, isComplete: () => isThere(app.getState(), getResult() as never)};
    });
    // All apps here belong to ada, so one call disconnects every one of them.
    controls.dropSockets('ada');
    // Leaves time for requests to fail and for attempts to reconnect while everything is still
    // down.
    await sleep(200);
    for (const {restore} of shown) {
        restore();
    }
    // Sockets are accepted only after `fetch` works again in all apps, so what a new connection
    // sets off can be loaded.
    controls.refuseSockets(false);
    // Returns names instead of a count, so a failure tells which screens stayed incomplete.
    const findIncomplete = () => shown.filter(({isComplete}) => !isComplete()).map(({name}) => name);
    // Takes up to 5 s, and longer on a busy machine.
    await expect.poll(findIncomplete, {timeout: 50_000}).toEqual([]);
});
