import {expect, it} from 'vitest';
import {canReactQuickly, POST_OPTIONS} from './options';
import type {PostFacts} from './post_facts';
import {chooseQuickReactions} from './quick_reactions';

/** A message of the user's own in an open channel. */
const OWN: PostFacts = {
    isSystem: false,
    isDeleted: false,
    isPinned: false,
    isSaved: false,
    hasText: true,
    mayCopy: true,
    isInThread: false,
    hasThread: true,
    isFollowing: false,
    hasParticipants: false,
    isArchived: false,
    isLocked: false,
    mayReact: true,
    mayReply: true,
    mayEdit: true,
    mayDelete: true,
    emojiCount: 39,
};

it.each<[string, Partial<PostFacts>, string]>([
    ['an own message', {}, 'react reply follow markUnread copyLink save copyText pin edit delete'],
    [
        'one that is saved, pinned and followed',
        {isSaved: true, isPinned: true, isFollowing: true},
        'react reply unfollow markUnread copyLink unsave copyText unpin edit delete',
    ],
    [
        'one in an open thread, with as many emoji as there can be',
        {isInThread: true, hasThread: false, emojiCount: 40},
        'markUnread copyLink save copyText pin edit delete',
    ],
    [
        "another's, where little is permitted",
        {mayReact: false, mayReply: false, mayEdit: false, mayDelete: false, mayCopy: false},
        'follow markUnread copyLink save pin',
    ],
    [
        'one in an archived channel',
        {isArchived: true, isLocked: true, mayReact: false},
        'follow copyLink save copyText',
    ],
    [
        'one in a channel that is only read',
        {isLocked: true, mayReact: false},
        'follow markUnread copyLink save copyText',
    ],
    ["the system's", {isSystem: true, hasThread: false, mayEdit: false}, 'delete'],
    ['a deleted one', {isSystem: true, hasThread: false, mayEdit: false, isDeleted: true}, ''],
])('offers for %s what can be done', (_case, given, expected) => {
    const facts = {...OWN, ...given};
    const ids = POST_OPTIONS.filter(({isShown}) => isShown(facts)).map(({id}) => id);
    expect([...(canReactQuickly(facts) ? ['react'] : []), ...ids].join(' ')).toBe(expected);
});

it('offers the emoji used last, then common ones that are not among them by another name', () => {
    const indices = new Map(Object.entries({'+1': 0, thumbsup: 0, heart: 1}));
    expect(chooseQuickReactions(['+1', 'tada'], indices)).toEqual([
        '+1',
        'tada',
        'smiley',
        'white_check_mark',
        'heart',
        'eyes',
    ]);
    expect(chooseQuickReactions([...'abcdefgh'], indices)).toEqual([...'abcdef']);
});
