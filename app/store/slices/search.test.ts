import {expect, it} from 'vitest';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {SearchState} from '@/store/state';
import type {Action} from '../actions';
import {search} from './search';

const apply = (...actions: Action[]) => actions.reduce<SearchState | undefined>(search, undefined) as SearchState;

const found = (...order: string[]): PostListResponse => ({order, posts: {}});

const flag = (...ids: string[]): PreferenceRecord[] => [
    {user_id: 'me', category: 'theme', name: 'a', value: ''},
    ...ids.map(name => ({user_id: 'me', category: 'flagged_post', name, value: 'true'})),
];

it('updates the saved posts when the preferences change', () => {
    const saved = apply(
        {type: 'RECEIVED_SEARCH_FLAGGED_POSTS', data: found('b', 'a')},
        {type: 'RECEIVED_PREFERENCES', data: flag('a', 'c', 'd')},
    );
    expect(saved.flagged).toEqual(['d', 'c', 'b', 'a']);
    expect(search(saved, {type: 'DELETED_PREFERENCES', data: flag('b', 'd')}).flagged).toEqual(['c', 'a']);
});

it('adds and removes pinned posts', () => {
    const received = (is_pinned: boolean): Action => ({
        type: 'RECEIVED_POST',
        data: {id: 'new', channel_id: 'c', is_pinned} as PostRecord,
    });
    const pinned = apply(
        {type: 'RECEIVED_SEARCH_PINNED_POSTS', data: {channelId: 'c', pinned: found('b', 'a')}},
        received(true),
        received(true),
    );
    expect(pinned.pinned).toEqual({c: ['new', 'a', 'b']});
    expect(search(pinned, received(false)).pinned).toEqual({c: ['a', 'b']});
});

it('appends a page to the results, or replaces them', () => {
    const page = (isGettingMore: boolean, id: string): Action => ({
        type: 'RECEIVED_SEARCH_POSTS',
        data: {...found('a', id), matches: {[id]: ['word']}},
        isGettingMore,
    });
    const first = apply(page(false, 'b'));
    expect(search(first, page(true, 'c'))).toMatchObject({results: ['a', 'b', 'c'], matches: {b: ['word']}});
    expect(search(first, page(false, 'c')).matches).toEqual({c: ['word']});
});

it('stores a repeated search only once, at its first position', () => {
    const searched = (terms: string, is_or_search = false): Action => ({
        type: 'RECEIVED_SEARCH_TERM',
        data: {teamId: 't', params: {terms, is_or_search}, isEnd: true},
    });
    const stored = apply(searched('x'), searched('y'), searched('x', true));
    expect(stored.recent.t).toEqual([
        {terms: 'x', isOrSearch: true},
        {terms: 'y', isOrSearch: false},
    ]);
});
