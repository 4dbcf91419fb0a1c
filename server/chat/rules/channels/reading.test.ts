import {expect, test} from 'vitest';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import {createPost, deletePost} from '../posts/posts';
import {joinChannel} from './channel_members';
import {countTeamUnread, markUnread, viewChannel} from './reading';

test('what a member has not read follows the conversation', () => {
    const chat = smallChat({siteUrl: ''});
    const {user, channel} = byName(chat);
    const [ada, ben] = [user('ada'), user('ben')];
    const planning = channel('planning');
    const say = (author: typeof ada, message: string, root_id = '') =>
        createPost(chat, author, {channel_id: planning.id, message, root_id});
    const unread = () => {
        const {msg_count, msg_count_root, mention_count, mention_count_root} = countTeamUnread(
            chat,
            ada,
            planning.team_id,
        );
        return [msg_count, msg_count_root, mention_count, mention_count_root];
    };

    viewChannel(chat, ada, planning);
    let root = say(ada, 'Who comes?');
    const steps: Array<[string, () => unknown, number[]]> = [
        ['her own message', () => undefined, [0, 0, 0, 0]],
        ['a message', () => say(ben, 'Me'), [1, 1, 0, 0]],
        ['a reply that mentions her', () => say(ben, 'I said so, @ada', root.id), [2, 1, 1, 0]],
        ['a mention', () => (root = say(ben, '@ada?')), [3, 2, 2, 1]],
        ['somebody joins', () => joinChannel(chat, user('cleo'), planning), [3, 2, 2, 1]],
        ['she looks', () => viewChannel(chat, ada, planning), [0, 0, 0, 0]],
        ['one more', () => say(ben, 'Well'), [1, 1, 0, 0]],
        ['she marks the mention unread', () => markUnread(chat, ada, root), [2, 2, 1, 1]],
        ['the mention is deleted', () => deletePost(chat, root), [2, 2, 1, 1]],
        ['she marks it again', () => markUnread(chat, ada, root), [1, 1, 0, 0]],
        ['she answers', () => say(ada, 'Now I am here'), [0, 0, 0, 0]],
    ];
    for (const [step, act, expected] of steps) {
        act();
        expect(unread(), step).toEqual(expected);
    }
});
