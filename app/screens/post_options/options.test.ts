/*
 * Tests which options a post gets, in two ways. The table feeds hand-written facts to `isShown`
 * and `canReactQuickly`, so each rule is checked without a store. The later tests derive the facts
 * with `getPostFacts` from the state of a signed-in user on a test chat, which covers permissions,
 * membership and the time limit for editing. The last one checks the choice of quick reactions.
 */
import {expect, it, onTestFinished} from 'vitest';
import {Client4} from '@/client/client4';
import {getPostRow} from '@/components/post/get_post_row';
import {byName} from '../../../server/chat/by_name';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {canReactQuickly, POST_OPTIONS} from './options';
import {getPostFacts, type PostFacts} from './post_facts';
import {chooseQuickReactions} from './quick_reactions';

/**
 * One chat serves all tests of the file, so posts created by one test are still there for the
 * next.
 */
const {chat, signIn} = await startChat();

/** A message of the user in a channel with all permissions. */
const OWN: PostFacts = {
    isSystem: false,
    isDeleted: false,
    isPinned: false,
    isSaved: false,
    hasText: true,
    canCopy: true,
    isInThread: false,
    hasThread: true,
    isFollowing: false,
    hasParticipants: false,
    isMember: true,
    isArchived: false,
    isLocked: false,
    canReact: true,
    canReply: true,
    canEdit: true,
    canDelete: true,
    emojiCount: 39,
};

/**
 * Each case has a title, the facts that differ from `OWN`, and the expected ids in menu order,
 * separated by spaces. `react` stands for the quick reactions, which aren't a row of the menu.
 */
const CASES: Array<[string, Partial<PostFacts>, string]> = [
    ['a message of the user', {}, 'react reply follow markUnread copyLink save copyText pin edit delete'],
    [
        'a saved, pinned and followed message',
        {isSaved: true, isPinned: true, isFollowing: true},
        'react reply unfollow markUnread copyLink unsave copyText unpin edit delete',
    ],
    [
        'a message in a thread, with the maximum number of emoji',
        {isInThread: true, hasThread: false, emojiCount: 40},
        'markUnread copyLink save copyText pin edit delete',
    ],
    [
        'a message of another user, without permissions',
        {canReact: false, canReply: false, canEdit: false, canDelete: false, canCopy: false},
        'follow markUnread copyLink save pin',
    ],
    [
        'a message in an archived channel',
        {isArchived: true, isLocked: true, canReact: false},
        'follow copyLink save copyText',
    ],
    ['a message in a read-only channel', {isLocked: true, canReact: false}, 'follow markUnread copyLink save copyText'],
    ['a system message', {isSystem: true, hasThread: false, canEdit: false}, 'delete'],
    ['a deleted message', {isSystem: true, hasThread: false, canEdit: false, isDeleted: true}, ''],
];

/** New options need no change in all cases. */
const TESTED = new Set(CASES.flatMap(([, , ids]) => ids.split(' ')));

// The ids are compared as one string, so a wrong order fails as well as a missing option. An
// option whose id appears in no case is filtered out first.
it.each(CASES)('lists the options of %s', (_case, given, expected) => {
    const facts = {...OWN, ...given};
    const ids = POST_OPTIONS.filter(({id, isShown}) => TESTED.has(id) && isShown(facts)).map(({id}) => id);
    expect([...(canReactQuickly(facts) ? ['react'] : []), ...ids].join(' ')).toBe(expected);
});

it('offers only what the server allows for a saved message of a channel that the user has left', async () => {
    const gil = await enterChannel(await signIn('gil'), 'planning');
    const {user, channel} = byName(chat);
    const post = createPost(chat, user('ben'), {channel_id: channel('books').id, message: 'Who has my book?'});
    // No location is passed, so the facts about a thread are false and `follow` can't appear. As
    // gil isn't a member of the channel, replying, marking as unread and pinning drop out too.
    const facts = getPostFacts(gil.getState(), post);
    const ids = POST_OPTIONS.filter(({isShown}) => isShown(facts)).map(({id}) => id);
    expect(ids).toEqual(['copyLink', 'save', 'copyText']);
    expect(getPostRow(gil.getState(), post, {}).hasReplyButton).toBe(false);
});

it('offers no editing of the message about a call, as its text is not shown', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const post = createPost(chat, byName(chat).user('ada'), {channel_id: ada.channelId, message: ''});
    // Only the type differs between the two calls, so the permission to edit is the same and the
    // type alone turns the answer to false.
    const canEdit = (type: string) => getPostFacts(ada.getState(), {...post, type}).canEdit;
    expect([canEdit(''), canEdit('custom_calls')]).toEqual([true, false]);
});

it('offers editing as long as the server allows it, though the clock of the device is fast', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: {...chat.db.config, PostEditTimeLimit: '300'}});
    // The post is 400 seconds old by the device's clock, and the limit is 300 seconds. With a
    // clock that is 200 seconds fast, its real age is 200 seconds and editing is allowed. With an
    // offset of 0 the age is 400 seconds, which is too old.
    const post = {
        ...ada.find('Monday is fine.'),
        user_id: byName(chat).user('ada').id,
        create_at: Date.now() - 400_000,
    };
    // A function, because the facts have to be computed again after the offset changes.
    const canEdit = () => getPostFacts(ada.getState(), post).canEdit;
    // `Client4` is shared by the tests, so the offset is reset even if an expectation fails before
    // the end.
    onTestFinished(() => void Object.assign(Client4, {clockOffsetMs: 0}));
    Client4.clockOffsetMs = 200_000;
    expect(canEdit()).toBe(true);
    Client4.clockOffsetMs = 0;
    expect(canEdit()).toBe(false);
});

it('offers the recently used emoji, then default ones, without duplicates under another name', () => {
    // Names with the same index are the same emoji. `+1` was used recently, so the default
    // `thumbsup`, also 0, is left out, while `heart` with index 1 stays.
    const indices = new Map(Object.entries({'+1': 0, thumbsup: 0, heart: 1}));
    expect(chooseQuickReactions(['+1', 'tada'], indices)).toEqual([
        '+1',
        'tada',
        'smiley',
        'white_check_mark',
        'heart',
        'eyes',
    ]);
    // Eight recent emoji are cut to the first six, which leaves no room for defaults.
    expect(chooseQuickReactions([...'abcdefgh'], indices)).toEqual([...'abcdef']);
});
