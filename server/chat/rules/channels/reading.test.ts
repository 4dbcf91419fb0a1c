/*
 * Follows one member's unread counts while posts arrive, are read, marked unread and deleted. All
 * steps share one chat and each expects the result of those before it, so their order matters.
 */
import {expect, test} from 'vitest';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import {createPost, deletePost} from '../posts/posts';
import {joinChannel} from './channel_members';
import {countTeamUnread, markUnread, viewChannel} from './reading';

test('updates the unread counts of a member', () => {
    const chat = smallChat({siteUrl: ''});
    const {user, channel} = byName(chat);
    const [ada, ben] = [user('ada'), user('ben')];
    const planning = channel('planning');
    const postMessage = (author: typeof ada, message: string, root_id = '') =>
        createPost(chat, author, {channel_id: planning.id, message, root_id});
    const getUnreadCounts = () => {
        const {msg_count, msg_count_root, mention_count, mention_count_root} = countTeamUnread(
            chat,
            ada,
            planning.team_id,
        );
        return [msg_count, msg_count_root, mention_count, mention_count_root];
    };

    // Starts from zero, whatever posts the sample has in this channel.
    viewChannel(chat, ada, planning);
    // The step with the root mention assigns this again. The later steps read it only when they
    // run, so they mark and delete that mention.
    let root = postMessage(ada, 'Who comes?');
    // The numbers are posts, root posts, mentions and root mentions. A reply with a mention raises
    // only the first and third: [1, 1, 0, 0] becomes [2, 1, 1, 0].
    const steps: Array<[string, () => unknown, number[]]> = [
        ['own message', () => undefined, [0, 0, 0, 0]],
        ['a message', () => postMessage(ben, 'Me'), [1, 1, 0, 0]],
        ['a reply with a mention', () => postMessage(ben, 'I said so, @ada', root.id), [2, 1, 1, 0]],
        ['a mention', () => (root = postMessage(ben, '@ada?')), [3, 2, 2, 1]],
        ['a user joins', () => joinChannel(chat, user('cleo'), planning), [3, 2, 2, 1]],
        ['viewing the channel', () => viewChannel(chat, ada, planning), [0, 0, 0, 0]],
        ['another message', () => postMessage(ben, 'Well'), [1, 1, 0, 0]],
        ['marking the mention unread', () => markUnread(chat, ada, root), [2, 2, 1, 1]],
        ['the mention is deleted', () => deletePost(chat, root), [2, 2, 1, 1]],
        ['marking the deleted post unread', () => markUnread(chat, ada, root), [1, 1, 0, 0]],
        ['writing a message', () => postMessage(ada, 'Now I am here'), [0, 0, 0, 0]],
    ];
    for (const [step, act, expected] of steps) {
        // The step's name goes to expect, so a failure tells which step broke.
        act();
        expect(getUnreadCounts(), step).toEqual(expected);
    }
});
