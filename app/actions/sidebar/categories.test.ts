import {expect, it} from 'vitest';
import {isFavoriteChannel} from '@/model/channels/channels';
import type {CategoryType} from '@/model/channels/types';
import {initialState} from '@/store/initial_state';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getCategoriesWhere, getCategory, getCategoryInTeamByType} from '@/store/selectors/sidebar/categories';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/legacy_sidebar';
import {getTeamByName} from '@/store/selectors/teams';
import {startChat} from '../../../test/support/chat';
import {setCategoryCollapsed} from './collapse_category';
import {fetchMyCategories} from './load_categories';
import {addChannelToInitialCategory, moveChannelToCategory} from './place_channel';

const chat = await startChat();
const CATEGORIES = '/users/:id/teams/:team/channels/categories';

/** A user's new device, with the sidebar of a team. */
async function openSidebar(username = 'ada', teamName = 'alpha') {
    const app = await chat.signIn(username);
    const teamId = getTeamByName(app.getState(), teamName)?.id ?? '';
    const [channels, channelMembers] = await Promise.all([
        app.client.getMyChannels(teamId, false, 0),
        app.client.getMyChannelMembers(teamId),
    ]);
    app.dispatch({type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: {channels, channelMembers}});
    await app.dispatch(fetchMyCategories(teamId));

    const find = (type: CategoryType) => getCategoryInTeamByType(app.getState(), teamId, type);
    const nameOf = (id: string) => channels.find(channel => channel.id === id)?.name;
    return {
        ...app,
        teamId,
        idOf: (name: string) => channels.find(channel => channel.name === name)?.id ?? '',
        categoryId: (type: CategoryType) => find(type)?.id ?? '',
        categories: () => getCategoriesWhere(app.getState(), ({team_id}) => team_id === teamId),
        channelsIn: (type: CategoryType) => find(type)?.channel_ids.map(nameOf),
    };
}

it('moves a channel at once, and back when the server refuses', async () => {
    const ada = await openSidebar();
    const planning = ada.idOf('planning');
    const isFavorite = () => isFavoriteChannel(getMyPreferences(ada.getState()), planning);
    const moveTo = (type: CategoryType) => ada.dispatch(moveChannelToCategory(ada.categoryId(type), planning, 1));

    const before = ada.categories();
    chat.controls.fail(`PUT ${CATEGORIES}`);
    const moving = moveTo('favorites');
    expect(ada.channelsIn('favorites')).toEqual(['planning']);
    expect((await moving).error).toBeTruthy();
    expect(ada.categories()).toEqual(before);
    expect(isFavorite()).toBe(false);

    await moveTo('favorites');
    expect(isFavorite()).toBe(true);
    await moveTo('channels');
    expect(isFavorite()).toBe(false);
    expect(ada.channelsIn('channels')?.[1]).toBe('planning');
    expect((await openSidebar()).categories()).toEqual(ada.categories());
});

it('ends with what the server has, whatever is changed at the same time', async () => {
    const ada = await openSidebar();
    const move = (name: string) =>
        ada.dispatch(moveChannelToCategory(ada.categoryId('favorites'), ada.idOf(name), 0, false));

    chat.controls.hold(`GET ${CATEGORIES}`);
    const fetching = ada.dispatch(fetchMyCategories(ada.teamId));
    const moving = move('budget');
    chat.controls.release(`GET ${CATEGORIES}`);
    await Promise.all([fetching, moving]);
    expect(ada.channelsIn('favorites')).toEqual(['budget']);

    chat.controls.fail(`PUT ${CATEGORIES}`);
    await Promise.all([move('planning'), move('off-topic')]);
    expect((await openSidebar()).categories()).toEqual(ada.categories());
});

it('keeps a category collapsed, whatever is fetched', async () => {
    const ada = await openSidebar();
    const id = ada.categoryId('channels');
    const isCollapsed = () => getCategory(ada.getState(), id)?.collapsed;
    await ada.dispatch(setCategoryCollapsed(id, true));
    for (const team of ['beta', 'alpha']) {
        await ada.dispatch(fetchMyCategories(getTeamByName(ada.getState(), team)?.id ?? ''));
        expect(isCollapsed()).toBe(true);
    }
});

it('gives a new channel the place that the server will give it', async () => {
    const ben = await openSidebar('ben', 'beta');
    const alpha = getTeamByName(ben.getState(), 'alpha')?.id ?? '';
    await ben.dispatch(fetchMyCategories(alpha));
    const tops = (type: CategoryType) =>
        [ben.teamId, alpha].map(teamId => getCategoryInTeamByType(ben.getState(), teamId, type)?.channel_ids[0]);

    const [gil] = await ben.client.getProfilesByUsernames(['gil']);
    const direct = await ben.client.createDirectChannel([ben.getState().entities.users.currentUserId, gil?.id ?? '']);
    await ben.dispatch(addChannelToInitialCategory(direct));
    expect(tops('direct_messages')).toEqual([direct.id, direct.id]);
    await ben.until(state => state.entities.users.profiles.has(gil?.id ?? ''));

    const open = {...direct, id: 'new', type: 'O', team_id: alpha} as const;
    const [first] = tops('channels');
    await ben.dispatch(addChannelToInitialCategory(open));
    expect(tops('channels')).toEqual([first, 'new']);
    expect(await ben.dispatch(addChannelToInitialCategory(open))).toEqual({data: false});
});

it.each([
    [undefined, {}, true],
    ['5.31.9', {}, true],
    ['5.31.9', {ExperimentalChannelSidebarOrganization: 'default_on'}, false],
    ['5.32.0', {ExperimentalChannelSidebarOrganization: 'default_on', EnableLegacySidebar: 'true'}, true],
    ['5.32.0', {}, false],
])('knows whether a server of version %s with %j shows fixed sections', (Version, config, expected) => {
    const general = {...initialState.entities.general, config: {...config, ...(Version && {Version})}};
    expect(shouldShowLegacySidebar({...initialState, entities: {...initialState.entities, general}})).toBe(expected);
});
