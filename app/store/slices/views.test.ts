/*
 * Checks the combined `views` reducer by replaying actions and comparing the resulting state.
 * `run` starts each sequence from the initial state of the slices, and `open` builds the action
 * for selecting a channel. As the whole reducer runs, the draft tests can also check that an
 * action for a thread leaves the channel drafts alone, and the reverse.
 */
import {describe, expect, it} from 'vitest';
import type {ChannelMemberRecord, ChannelRecord, KeptUnreadChannel} from '@/model/channels/types';
import type {DraftFile} from '@/model/drafts';
import type {ViewsState} from '@/store/state';
import type {Action} from '../actions';
import {views} from './views';

/**
 * The explicit `undefined` is the initial state. Without it, `reduce` would take the first action
 * for the state.
 */
const run = (...actions: Action[]) => actions.reduce<ViewsState | undefined>(views, undefined) as ViewsState;

/**
 * By default 7 of 10 posts are read, so the channel counts as unread. `member` overrides single
 * fields.
 */
const open = (id: string, member: Partial<ChannelMemberRecord> = {}, collapsedThreads = false): Action => ({
    type: 'SELECT_CHANNEL',
    data: id,
    extra: {
        teamId: 'team',
        collapsedThreads,
        channel: {id, total_msg_count: 10, total_msg_count_root: 5} as ChannelRecord,
        member: {channel_id: id, msg_count: 7, mention_count: 0, notify_props: {}, ...member} as ChannelMemberRecord,
    },
});

it('keeps the last five channels of a team and the last 27 emoji, most recent first', () => {
    // After "f" the list is f, e, d, c, b, and "a" has fallen out. Opening "c" again moves it to
    // the front without a duplicate.
    expect(run(...['a', 'b', 'c', 'd', 'e', 'f', 'c'].map(id => open(id))).team.lastChannelForTeam).toEqual({
        team: ['c', 'f', 'e', 'd', 'b'],
    });

    // Emoji 0 to 27 go to the front one by one, so 27 comes first and 0 is cut off. Adding 5 then
    // only moves it, and 1 stays last.
    const emojis = Array.from({length: 28}, (_, index) => `${index}`);
    const {recentEmojis} = run({type: 'ADD_RECENT_EMOJI_ARRAY', emojis}, {type: 'ADD_RECENT_EMOJI', emoji: '5'});
    expect(recentEmojis).toHaveLength(27);
    expect([recentEmojis[0], recentEmojis[1], recentEmojis.at(-1)]).toEqual(['5', '27', '1']);
});

// The optional last column turns on collapsed threads. In that row 7 of 10 posts are read but all
// 5 root posts, and only the root posts count.
it.each<[string, Partial<ChannelMemberRecord>, KeptUnreadChannel | null, boolean?]>([
    ['unread posts', {}, {id: 'c', hadMentions: false}],
    ['unread posts of a muted channel', {notify_props: {mark_unread: 'mention'}}, null],
    [
        'a mention in a muted channel',
        {mention_count: 1, notify_props: {mark_unread: 'mention'}},
        {id: 'c', hadMentions: true},
    ],
    ['nothing new', {msg_count: 10}, null],
    ['nothing new but replies in collapsed threads', {msg_count_root: 5}, null, true],
])('keeps a channel in the unread section that was opened with %s', (_, member, kept, collapsedThreads) => {
    expect(run(open('c', member, collapsedThreads)).channel.keepChannelIdAsUnread).toEqual(kept);
});

it('keeps the texts of the 50 forms that were changed last', () => {
    const change = (formId: number): Action => ({type: 'FORM_TEXTS_CHANGED', formId: `form ${formId}`, texts: {}});
    // Changing form 0 again moves it behind form 49, so form 1 is the oldest when form 50 exceeds
    // the limit. The prefix in the ids matters: objects list integer-like keys in numeric order,
    // not in the order of insertion.
    const {formTexts} = run(...Array.from({length: 50}, (_, index) => change(index)), change(0), change(50));
    expect(Object.keys(formTexts)).toHaveLength(50);
    expect(formTexts).toHaveProperty('form 0');
    expect(formTexts).not.toHaveProperty('form 1');
});

describe('drafts', () => {
    const upload = (clientId: string): DraftFile => ({clientId, localPath: `/${clientId}`});
    const uploaded = {
        id: 'f1',
        clientId: 'one',
        user_id: '',
        post_id: '',
        name: 'a',
        extension: '',
        size: 1,
        mime_type: '',
    };

    // The thread case also has a channel id, which must not make the channel slice take the
    // action.
    it.each([
        ['channel', {channelId: 'key'}],
        ['thread', {channelId: 'channel', rootId: 'key'}],
    ] as const)('follow the uploads of a %s', (place, where) => {
        const other = place === 'channel' ? 'thread' : 'channel';
        // All three files start as loading. "one" succeeds, "two" and "three" fail, and "three" is
        // tried again.
        const state = run(
            {type: 'SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT', clientIds: ['one', 'two', 'three'].map(upload), ...where},
            {type: 'RECEIVED_UPLOAD_FILES', data: [uploaded], ...where},
            {type: 'UPLOAD_FILES_FAILURE', clientIds: ['two', 'three'], ...where},
            {type: 'RETRY_UPLOAD_FILE_FOR_POST', clientId: 'three', ...where},
        );
        // `toEqual` ignores properties that are undefined, so the `error` field that the failure
        // and the retry set needs no mention. The local path comes from the draft, as `uploaded`
        // has none.
        expect(state[place].drafts).toEqual({
            key: {
                files: [
                    {...uploaded, localPath: '/one', loading: false},
                    {...upload('two'), loading: false, failed: true},
                    {...upload('three'), loading: true, failed: false},
                ],
            },
        });
        expect(state[other].drafts).toEqual({});
        // Only "two" is still marked as failed, so "one" and "three" remain.
        expect(
            views(state, {type: 'CLEAR_FAILED_FILES_FOR_POST_DRAFT', ...where})[place].drafts.key?.files,
        ).toHaveLength(2);
    });

    it('are not restored by a late upload', () => {
        // There is no draft for this channel, so the rule returns no files and no draft is
        // created.
        expect(run({type: 'RECEIVED_UPLOAD_FILES', data: [uploaded], channelId: 'gone'}).channel.drafts).toEqual({});
    });

    it('keep their text when the channel is opened again', () => {
        const {drafts} = run(open('c'), {type: 'POST_DRAFT_CHANGED', channelId: 'c', draft: 'hi'}, open('c')).channel;
        expect(drafts).toEqual({c: {draft: 'hi', cursorPosition: 0, files: []}});
    });
});
