/*
 * Tests message search from the app's side against a test chat server. Each test puts its data
 * straight into the server's records, then opens the app as ada, dispatches the search actions and
 * reads the outcome from the app's store. The order matters: changes to the server come before
 * `open()`, so the app starts with them in place. All tests share one `chat`, so each searches for
 * words of its own posts.
 */
import {expect, it} from 'vitest';
import {findPosts} from '@/model/posts/posts';
import {getChannel} from '@/store/selectors/channels/channels';
import {getAllPosts} from '@/store/selectors/posts/posts';
import {byName} from '../../../server/chat/by_name';
import {createDirectChannel} from '../../../server/chat/rules/channels/conversations';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {createUser} from '../../../server/chat/rules/users/users';
import {PASSWORD} from '../../../server/sample/small';
import {startChat} from '../../../test/support/chat';
import {openTeam} from '../../../test/support/open_team';
import {clearSearch, getMorePostsForSearch, getRecentMentions, searchPostsWithParams} from './search_posts';

const chat = await startChat();
const {controls} = chat;
const {channel, user} = byName(chat.chat);
const SEARCH = 'POST /teams/:id/posts/search';

/**
 * Calls the server's own rule, not the app's action, so a message exists on the server without
 * passing through ada's store.
 */
const postMessage = (message: string) =>
    createPost(chat.chat, user('ben'), {channel_id: channel('planning').id, message});

async function open() {
    const app = await openTeam(chat, 'ada');
    return {
        ...app,
        search: (terms: string) => app.dispatch(searchPostsWithParams(app.teamId, {terms})),
        // Reads the state anew at each call, so a test can compare the results before and after a
        // step.
        getFound: () => findPosts(getAllPosts(app.getState()), app.getState().entities.search.results),
        isSearching: () => {
            const {isSearchingTerm, isSearchGettingMore} = app.getState().entities.search;
            return isSearchingTerm || isSearchGettingMore;
        },
    };
}

it('loads pages until there are no more', async () => {
    // With 25 matches, the first page brings 20 and the second the last 5.
    for (let index = 0; index < 25; index++) {
        postMessage(`seed ${index}`);
    }
    const ada = await open();
    await ada.search('seed');
    expect(ada.getFound()).toHaveLength(20);
    // A list calls this several times near its end.
    ada.dispatch(getMorePostsForSearch());
    ada.dispatch(getMorePostsForSearch());
    await ada.until(() => !ada.isSearching());
    expect(ada.getFound()).toHaveLength(25);
    // The check follows without waiting, so a request started by this call would still be running
    // and show up here.
    ada.dispatch(getMorePostsForSearch());
    expect(ada.isSearching()).toBe(false);
});

it('ignores the answers of earlier searches', async () => {
    postMessage('spade');
    postMessage('rake');
    const ada = await open();
    controls.delay(SEARCH, 200);
    const early = ada.search('spade');
    await ada.search('rake');
    // Both searches overlap. Waiting for the first one too gives its late answer the chance to
    // replace the results for "rake".
    await early;
    expect(ada.getFound().map(({message}) => message)).toEqual(['rake']);

    controls.delay(SEARCH, 100);
    const unwanted = ada.search('spade');
    ada.dispatch(clearSearch());
    // The answer arrives after the clearing, and must neither fill the list nor leave the search
    // running.
    await unwanted;
    expect([ada.getFound(), ada.isSearching()]).toEqual([[], false]);
});

it('ends a search that fails', async () => {
    const ada = await open();
    controls.fail(SEARCH);
    expect((await ada.search('spade')).error).toBeTruthy();
    expect(ada.isSearching()).toBe(false);
});

it('finds mentions of the user, but not of the whole channel, nor of parts of the first name', async () => {
    // The first name has two words, so "Ana, look" holds only a part of it and must not match.
    Object.assign(user('ada'), {first_name: 'Ana Lucía'});
    Object.assign(user('ada').notify_props ?? {}, {first_name: 'true'});
    const mentions = ['@ada look', 'Ana Lucía, look'];
    for (const message of ['@channel look', 'Ana, look', ...mentions]) {
        postMessage(message);
    }
    const ada = await open();
    await ada.dispatch(getRecentMentions());
    const messages = ada.getFound().map(({message}) => message);
    // Drops mentions that other data may contain. Sorting makes the order of results irrelevant,
    // and `mentions` is already sorted, as "@" comes before "A".
    expect(messages.filter(message => message.endsWith('look')).sort()).toEqual(mentions);
});

it('loads the name of a conversation that the sidebar does not show', async () => {
    const hana = createUser(chat.chat, {username: 'hana', password: PASSWORD});
    const {id: channel_id} = createDirectChannel(chat.chat, user('ada'), hana);
    // Ada is the author, so loading the authors of found posts would not bring hana's name.
    createPost(chat.chat, user('ada'), {channel_id, message: 'About the greenhouse'});
    const ada = await open();
    await ada.search('greenhouse');
    expect(getChannel(ada.getState(), channel_id)?.display_name).toBe('hana');
});
