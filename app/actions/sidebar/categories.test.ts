/*
 * Exercises the sidebar's categories from the actions through the store to the server and back.
 * `openSidebar` signs a user in and returns helpers that read the current state at each call, so
 * the same helper shows the sidebar before and after a change. Calling it again for the same user
 * gives a second client with its own store, which shows what the server has kept. `chat.controls`
 * refuses or holds requests, so that the tests can look at the store while an answer is still due.
 * The table at the end needs no server, as it checks a selector on built states.
 */
import {expect, it} from 'vitest';
import {isFavoriteChannel} from '@/model/channels/channels';
import type {CategoryType} from '@/model/channels/types';
import {initialState} from '@/store/initial_state';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getCategoriesWhere, getCategory, getCategoryInTeamByType} from '@/store/selectors/sidebar/categories';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/should_show_legacy_sidebar';
import {getTeamByName} from '@/store/selectors/teams';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import {
    createCategory,
    deleteCategory,
    moveCategory,
    renameCategory,
    setCategoryMuted,
} from '@/unused/actions/edit_categories';
import {startChat} from '../../../test/support/chat';
import {setCategoryCollapsed} from './collapse_category';
import {fetchMyCategories} from './load_categories';
import {addChannelToInitialCategory, moveChannelToCategory} from './place_channel';

const chat = await startChat();
const CATEGORIES = '/users/:id/teams/:team/channels/categories';

/** Signs a user in on a new device and loads the sidebar of a team. */
async function openSidebar(username = 'ada', teamName = 'alpha') {
    // Every call signs in anew, which makes the result independent of the stores of earlier calls.
    const app = await chat.signIn(username);
    const teamId = getTeamByName(app.getState(), teamName)?.id ?? '';
    const [channels, channelMembers] = await Promise.all([
        app.client.getMyChannels(teamId, false, 0),
        app.client.getMyChannelMembers(teamId),
    ]);
    // Channels and memberships are stored before the categories that refer to them by id.
    app.dispatch({type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: {channels, channelMembers}});
    await app.dispatch(fetchMyCategories(teamId));

    const find = (type: CategoryType) => getCategoryInTeamByType(app.getState(), teamId, type);
    // Names come from the channels loaded at the start, so a channel created later would show up
    // as undefined.
    const nameOf = (id: string) => channels.find(channel => channel.id === id)?.name;
    return {
        ...app,
        teamId,
        // An unknown name gives an empty id rather than an exception; the same holds for an
        // unknown category type below.
        idOf: (name: string) => channels.find(channel => channel.name === name)?.id ?? '',
        categoryId: (type: CategoryType) => find(type)?.id ?? '',
        categories: () => getCategoriesWhere(app.getState(), ({team_id}) => team_id === teamId),
        channelsIn: (type: CategoryType) => find(type)?.channel_ids.map(nameOf),
    };
}

it('moves a channel at once, and rolls back when the server refuses', async () => {
    const ada = await openSidebar();
    const planning = ada.idOf('planning');
    // Favourites are kept twice, as a category and as preferences, and the test follows both.
    const isFavorite = () => isFavoriteChannel(getMyPreferences(ada.getState()), planning);
    const moveTo = (type: CategoryType) => ada.dispatch(moveChannelToCategory(ada.categoryId(type), planning, 1));

    const before = ada.categories();
    chat.controls.fail(`PUT ${CATEGORIES}`);
    const moving = moveTo('favorites');
    // There is no `await` before this line, so it sees the store while the request is still
    // unanswered.
    expect(ada.channelsIn('favorites')).toEqual(['planning']);
    expect((await moving).error).toBeTruthy();
    expect(ada.categories()).toEqual(before);
    // The preference is noted only after the server has agreed, so a refused move never touches
    // it.
    expect(isFavorite()).toBe(false);

    await moveTo('favorites');
    expect(isFavorite()).toBe(true);
    await moveTo('channels');
    expect(isFavorite()).toBe(false);
    // Index 1 is the second place, which is where `moveTo` asked for the channel to go.
    expect(ada.channelsIn('channels')?.[1]).toBe('planning');
    expect((await openSidebar()).categories()).toEqual(ada.categories());
});

it('agrees with the server after simultaneous changes', async () => {
    const ada = await openSidebar();
    const move = (name: string) =>
        ada.dispatch(moveChannelToCategory(ada.categoryId('favorites'), ada.idOf(name), 0, false));

    // The answer is held back so that the move changes the store while the fetch is on its way.
    // The move's own request waits behind the fetch. Once released, the fetch finds the store
    // changed and asks again, after the move has reached the server, so `budget` stays among the
    // favourites.
    chat.controls.hold(`GET ${CATEGORIES}`);
    const fetching = ada.dispatch(fetchMyCategories(ada.teamId));
    const moving = move('budget');
    chat.controls.release(`GET ${CATEGORIES}`);
    await Promise.all([fetching, moving]);
    expect(ada.channelsIn('favorites')).toEqual(['budget']);

    // The app repeats a request that has not reached the server.
    for (const error of ['test.failure', 'host.server_unreachable']) {
        chat.controls.fail(`PUT ${CATEGORIES}`, 500, 1, error);
        // One of the two requests fails after both moves have changed the store. Undoing the
        // failed move alone would also wipe out the other one, so the app has to fetch the
        // categories instead. The new sign-in then shows whether both sides agree.
        await Promise.all([move('planning'), move('off-topic')]);
        expect((await openSidebar()).categories()).toEqual(ada.categories());
    }
});

it('keeps the favorites of another device', async () => {
    // Both devices load the sidebar before either moves a channel.
    const [phone, laptop] = [await openSidebar('ben'), await openSidebar('ben')];
    for (const [app, name] of [
        [phone, 'planning'],
        [laptop, 'off-topic'],
    ] as const) {
        await app.dispatch(moveChannelToCategory(app.categoryId('favorites'), app.idOf(name), 0, false));
    }
    // Each move goes to index 0, so the later one, `off-topic`, stands before `planning`.
    expect((await openSidebar('ben')).channelsIn('favorites')).toEqual(['off-topic', 'planning']);
});

it('keeps a category collapsed when categories are fetched', async () => {
    const ada = await openSidebar();
    const id = ada.categoryId('channels');
    const isCollapsed = () => getCategory(ada.getState(), id)?.collapsed;
    await ada.dispatch(setCategoryCollapsed(id, true));
    // Fetching another team must leave the category alone, and fetching its own team must not
    // overwrite the flag.
    for (const team of ['beta', 'alpha']) {
        await ada.dispatch(fetchMyCategories(getTeamByName(ada.getState(), team)?.id ?? ''));
        expect(isCollapsed()).toBe(true);
    }
    // Muting stores the category from the server's answer, which is another way in which the flag
    // could get lost.
    await ada.dispatch(setCategoryMuted(id, false));
    expect(isCollapsed()).toBe(true);
    await ada.dispatch(setCategoryCollapsed(id, false));
    expect(isCollapsed()).toBe(false);
});

it('puts a new channel into the same category as the server', async () => {
    const ben = await openSidebar('ben', 'beta');
    const alpha = getTeamByName(ben.getState(), 'alpha')?.id ?? '';
    // The categories of both teams have to be in the store, because a conversation gets a place in
    // every team.
    await ben.dispatch(fetchMyCategories(alpha));
    // Gives the topmost channel of the category in each team, `beta` first and `alpha` second.
    const tops = (type: CategoryType) =>
        [ben.teamId, alpha].map(teamId => getCategoryInTeamByType(ben.getState(), teamId, type)?.channel_ids[0]);

    const [gil] = await ben.client.getProfilesByUsernames(['gil']);
    const direct = await ben.client.createDirectChannel([ben.getState().entities.users.currentUserId, gil?.id ?? '']);
    await ben.dispatch(addChannelToInitialCategory(direct));
    expect(tops('direct_messages')).toEqual([direct.id, direct.id]);
    // The action starts loading missing profiles without waiting for them, so the test has to
    // wait.
    await ben.until(state => state.entities.users.profiles.has(gil?.id ?? ''));

    const [cleo] = await ben.client.getProfilesByUsernames(['cleo']);
    const group = await ben.client.createGroupChannel([gil?.id ?? '', cleo?.id ?? '']);
    await ben.dispatch(addChannelToInitialCategory(group));
    await ben.until(state => getUserIdsInChannels(state)[group.id]?.has(cleo?.id ?? '') === true);

    // This channel exists only in the store. That suffices, because without `setOnServer` no
    // request is made for its category.
    const open = {...direct, id: 'new', type: 'O', team_id: alpha} as const;
    const [first] = tops('channels');
    await ben.dispatch(addChannelToInitialCategory(open));
    // The channel belongs to `alpha`, so the top of `beta` stays as it was.
    expect(tops('channels')).toEqual([first, 'new']);
    // The second attempt finds the channel in a category already and changes nothing.
    expect(await ben.dispatch(addChannelToInitialCategory(open))).toEqual({data: false});
});

it('creates, renames, moves, mutes and deletes categories', async () => {
    const ada = await openSidebar();
    const names = () => ada.categories().map(({display_name}) => display_name);
    const {data} = await ada.dispatch(createCategory(ada.teamId, 'Work', [ada.idOf('planning')]));
    const id = data?.id ?? '';
    // Creating a category does not put it into the store; it appears with the next fetch.
    await ada.dispatch(fetchMyCategories(ada.teamId));
    expect(names()).toEqual(['Favorites', 'Work', 'Channels', 'Direct Messages']);

    // The two failures are meant for the renaming and the reordering that follow, each of which
    // shows its change at once and then takes it back.
    chat.controls.fail(`PUT ${CATEGORIES}/:id`, 500, 2);
    const renaming = ada.dispatch(renameCategory(id, 'Refused'));
    expect(names()[1]).toBe('Refused');
    expect((await renaming).error).toBeTruthy();
    const ordering = ada.dispatch(moveCategory(ada.teamId, id, 0));
    expect(names()[0]).toBe('Work');
    expect((await ordering).error).toBeTruthy();
    expect(names()).toEqual(['Favorites', 'Work', 'Channels', 'Direct Messages']);

    // Index 3 counts in the resulting list: Favorites, Channels, Direct Messages, Work.
    await ada.dispatch(moveCategory(ada.teamId, id, 3));
    await ada.dispatch(renameCategory(id, 'Mine'));
    await ada.dispatch(setCategoryMuted(id, true));
    // Muting the category has muted the channel in it.
    expect(getMyChannelMember(ada.getState(), ada.idOf('planning'))?.notify_props.mark_unread).toBe('mention');
    const elsewhere = await openSidebar();
    expect(elsewhere.categories()).toEqual(ada.categories());
    expect(elsewhere.categories()[3]).toMatchObject({display_name: 'Mine', muted: true});

    expect(await ada.dispatch(deleteCategory(id))).toEqual({data: true});
    expect((await ada.dispatch(deleteCategory(id))).error).toBeTruthy();
});

// The first row has no version and falls back to the legacy sidebar. Below 5.32 the preference for
// the new sidebar decides, which `default_on` turns on in the third row. From 5.32.0 on that
// setting no longer counts, and only `EnableLegacySidebar` brings the old sidebar back.
it.each([
    [undefined, {}, true],
    ['5.31.9', {}, true],
    ['5.31.9', {ExperimentalChannelSidebarOrganization: 'default_on'}, false],
    ['5.32.0', {ExperimentalChannelSidebarOrganization: 'default_on', EnableLegacySidebar: 'true'}, true],
    ['5.32.0', {}, false],
])('decides whether a server of version %s with %j has the legacy sidebar', (Version, config, expected) => {
    // `Version` is added only when it is defined, so the first row has no such key.
    const general = {...initialState.entities.general, config: {...config, ...(Version && {Version})}};
    expect(shouldShowLegacySidebar({...initialState, entities: {...initialState.entities, general}})).toBe(expected);
});
