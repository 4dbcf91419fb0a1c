/*
 * Tests which channels each sidebar category shows, in what order, and when the selectors return
 * the same object as before. Helpers build actions, `run` applies them to a state, and `shown`
 * turns the resulting categories into strings of channel ids. Most cases derive their state from
 * `state`, which mixes channel types, or from `talkative`, which has 30 direct channels for the
 * limit.
 */
import {expect, it, vi} from 'vitest';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import type {GlobalState} from '@/store/state';
import {legacyMakeFilterAutoclosedDMs, makeGetChannelsByCategory} from '@/unused/selectors/categories';
import {byId} from '@/utils/records';
import {channel, member, run, signedIn, user} from '../../../../test/support/channels';
import {getCategoriesWithFilteredChannelIds, isFavoriteInCurrentTeam} from './categories';

const prefer = (category: string, name: string, value: string): Action => ({
    type: 'RECEIVED_PREFERENCES',
    data: [{user_id: 'me', category, name, value}],
});

/**
 * The position gives the id, so the first category is `category0`. The given fields come last and
 * can replace any default.
 */
const categories = (...data: Array<Partial<ChannelCategoryRecord> & {channel_ids: string[]}>): Action => ({
    type: 'RECEIVED_CATEGORIES',
    data: data.map((fields, index) => ({
        id: `category${index}`,
        team_id: 't',
        type: 'custom',
        display_name: '',
        sorting: '',
        ...fields,
    })),
});

/**
 * Gives one string per category. A category without channels gives an empty string.
 */
const shown = (state: GlobalState) =>
    getCategoriesWithFilteredChannelIds(state).map(({channel_ids}) => channel_ids.join(' '));

/**
 * The post mentions nobody, so it makes an ordinary channel unread, but not a muted one.
 */
const unreadBy = (state: GlobalState, channelId: string) =>
    run(state, {
        type: 'POSTS_COUNTED',
        data: {channelId, posts: [{id: 'new', time: 99, isRoot: true, mentionsUser: false}]},
    });

/**
 * The teammate's id is read from the channel name: `zoe__me` belongs to the user `zoe`.
 */
const dm = (name: string) => channel(name, 'D', {name: `${name}__me`, display_name: ''});

/**
 * `never` has no preference for being shown and is left out like `closed`, whose preference is
 * false. `all` is muted.
 */
const state = signedIn(
    [
        channel('plan10', 'O', {display_name: 'Plan 10', last_post_at: 3}),
        channel('plan9', 'P', {display_name: 'Plan 9', last_post_at: 2}),
        channel('all', 'O', {display_name: 'All', last_post_at: 9}),
        channel('old', 'O', {display_name: 'Old', delete_at: 5}),
        dm('zoe'),
        dm('closed'),
        dm('never'),
        channel('group', 'G', {display_name: 'me, zoe, bob'}),
    ],
    [
        ...['plan10', 'plan9', 'old', 'zoe', 'closed', 'never', 'group'].map(id => member(id)),
        member('all', 0, 0, {notify_props: {mark_unread: 'mention'}}),
    ],
    {type: 'RECEIVED_PROFILES_LIST', data: ['zoe', 'closed', 'never', 'bob'].map(id => user(id))},
    prefer('direct_channel_show', 'zoe', 'true'),
    prefer('direct_channel_show', 'closed', 'false'),
    prefer('group_channel_show', 'group', 'true'),
);

/**
 * No channel has the id `gone`, so no expected list contains it.
 */
const everything = ['zoe', 'closed', 'never', 'all', 'old', 'plan10', 'gone', 'group', 'plan9'];

// `Plan 9` comes before `Plan 10`, as digits compare by their number. `all` is muted and so comes
// last by name, but its activity of 9 puts it first by recency.
it.each<[string, Partial<ChannelCategoryRecord>, string, string]>([
    ['by name, conversations by their members, muted ones last', {sorting: ''}, '', 'group plan9 plan10 zoe all'],
    ['by name in a category sorted by name', {sorting: 'alpha'}, '', 'group plan9 plan10 zoe all'],
    ['by activity', {sorting: 'recent'}, '', 'all plan10 plan9 zoe group'],
    ["in the user's order", {sorting: 'manual'}, '', 'zoe all plan10 group plan9'],
    ['including the current one if it is archived', {sorting: 'manual'}, 'old', 'zoe all old plan10 group plan9'],
    ['including the current one if it is closed', {sorting: 'manual'}, 'closed', 'zoe closed all plan10 group plan9'],
])('lists channels %s', (_, fields, currentChannelId, expected) => {
    const now = run(state, categories({...fields, channel_ids: everything}), {
        type: 'SELECT_CHANNEL',
        data: currentChannelId,
    });
    expect(shown(now)).toEqual([expected]);
    // An unread channel leaves its category. The pattern also takes the space before it, so `all
    // plan10 plan9` becomes `all plan9`.
    expect(shown(unreadBy(now, 'plan10'))).toEqual([expected.replace(/ ?plan10/, '')]);
});

/** Direct channels 1 to 30, the last one viewed most recently. */
const talkative = (unread: number, ...actions: Action[]) => {
    const names = Array.from({length: 30}, (_, index) => `${index + 1}`);
    // Manual sorting keeps the ids ascending, so the result tells which conversations the limit
    // picks, not how it ranks them. The unread ones are those viewed longest ago.
    return signedIn(
        names.map(dm),
        names.map((name, index) => member(name, index < unread ? 1 : 0, 0, {last_viewed_at: index + 1})),
        {type: 'RECEIVED_PROFILES_LIST', data: names.map(id => user(id))},
        ...names.map(name => prefer('direct_channel_show', name, 'true')),
        categories({type: 'direct_messages', sorting: 'manual', channel_ids: names}),
        ...actions,
    );
};

const range = (first: number, last: number) =>
    Array.from({length: last - first + 1}, (_, index) => first + index).join(' ');
const limit = (value: number) => prefer('sidebar_settings', 'limit_visible_dms_gms', `${value}`);
const reading = (data: string): Action => ({type: 'SELECT_CHANNEL', data});

// Unread conversations and the current one use up places in the limit, and the unread ones then
// leave the category. With 5 unread and channel 9 open, 20 - 5 - 1 = 14 places remain, for 17 to
// 30. In the last case, 30 was deactivated at 31, after its view at 30, and is dropped. 29 was
// deactivated at 28, before its view at 29, and stays.
it.each<[string, GlobalState, string]>([
    ['20', talkative(0), range(11, 30)],
    ['the number in the preferences', talkative(0, limit(3)), range(28, 30)],
    ['one less for each unread conversation', talkative(2, limit(5)), range(28, 30)],
    ['the current one and the latest', talkative(5, reading('9')), `9 ${range(17, 30)}`],
    ['none if more are unread', talkative(25), ''],
    ['only the current one if more are unread', talkative(25, reading('27')), '27'],
    [
        'those that were opened last',
        talkative(
            0,
            limit(2),
            prefer('channel_open_time', '4', '99'),
            prefer('channel_approximate_view_time', '2', '98'),
        ),
        '2 4',
    ],
    [
        'those whose teammate was not deactivated since the last view',
        talkative(0, limit(3), {type: 'RECEIVED_PROFILES_LIST', data: [user('30', 31), user('29', 28)]}),
        range(27, 29),
    ],
])('limits a long list of conversations to %s', (_, now, expected) => {
    expect(shown(now)).toEqual([expected]);
});

it('drops conversations without activity since the cut-off time on older sidebars', () => {
    // Channels 1 to 5 each have a reason to stay: 1 and 2 are unread, 3 is current, 4 was opened
    // at 99 and 5 has activity at 99. The others were last viewed at 30 or earlier, before the
    // cut-off of 50.
    const now = talkative(
        2,
        reading('3'),
        prefer('channel_open_time', '4', '99'),
        {type: 'RECEIVED_CHANNEL', data: {...dm('5'), last_post_at: 99}},
        {type: 'CLIENT_CONFIG_RECEIVED', data: {CloseUnusedDirectMessages: 'true'}},
    );
    // `Object.values` lists keys that are whole numbers in ascending order, which the expected
    // range relies on.
    const channels = Object.values(now.entities.channels.channels);
    const filter = legacyMakeFilterAutoclosedDMs(() => 50);
    expect(filter(now, channels, 'direct_messages').map(byId).join(' ')).toBe(range(1, 5));
    expect(filter(now, channels, 'custom')).toBe(channels);
});

it('keeps its lists without sorting when a post moves no channel', () => {
    const before = run(state, categories({channel_ids: everything}, {channel_ids: ['all', 'plan9']}));
    const lists = getCategoriesWithFilteredChannelIds(before);
    // `compare` is a getter on the prototype, so the spy watches reads of it. It starts after the
    // first selection, which has to sort.
    const compare = vi.spyOn(Intl.Collator.prototype, 'compare', 'get');

    const post = {id: 'p', channel_id: 'all', root_id: '', user_id: 'zoe', create_at: 99, update_at: 99} as PostRecord;
    // `all` is muted and stays listed despite the post, and both categories are sorted by name,
    // which activity doesn't affect.
    const now = unreadBy(run(before, {type: 'RECEIVED_NEW_POST', data: post}), 'all');
    expect(getCategoriesWithFilteredChannelIds(now)).toBe(lists);
    expect(compare).not.toHaveBeenCalled();

    const changed = getCategoriesWithFilteredChannelIds(unreadBy(now, 'plan10'));
    // `plan10` is in the first category alone. The second keeps its object, as each category has
    // its own memoised selector.
    expect(changed.map((category, index) => category === lists[index])).toEqual([false, true]);
});

it('takes a conversation for a favorite only in the team where it is one', () => {
    // By the preference alone, `zoe` would be a favorite and `group` would not. The expected
    // values are the reverse, because the current team's category decides.
    const now = run(
        state,
        {type: 'CLIENT_CONFIG_RECEIVED', data: {Version: '6.0.0'}},
        categories(
            {type: 'favorites', channel_ids: ['group']},
            {type: 'favorites', team_id: 'other', channel_ids: ['zoe']},
        ),
        prefer('favorite_channel', 'zoe', 'true'),
    );
    expect(['group', 'zoe'].map(id => isFavoriteInCurrentTeam(now, id))).toEqual([true, false]);
});

it("returns the channels of any team's categories, as the same object until one of them changes", () => {
    const getChannels = makeGetChannelsByCategory();
    const before = run(state, categories({channel_ids: ['plan9', 'all']}, {channel_ids: ['old']}), {
        type: 'RECEIVED_CATEGORY_ORDER',
        data: {teamId: 't', order: ['category1', 'category0', 'unknown']},
    });
    const channels = getChannels(before, 't');
    // The entries follow the received order, without the unknown id. `category1` keeps an empty
    // list, as its channel `old` is archived.
    expect(Object.entries(channels).map(([id, list]) => [id, list.map(byId)])).toEqual([
        ['category1', []],
        ['category0', ['plan9', 'all']],
    ]);
    expect(getChannels(unreadBy(before, 'plan10'), 't')).toBe(channels);
    expect(getChannels(before, 'u')).toEqual({});
});
