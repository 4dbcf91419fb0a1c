/*
 * Runs chosen attachment actions on posts in small sample chats and checks the footer written
 * below the attachment. The presses in the first test share one post, and each footer replaces the
 * one before. So the checks have to follow their presses in order.
 */
import {expect, test} from 'vitest';
import {smallChat} from '../../sample/small';
import {byName} from '../by_name';
import {createPost} from '../rules/posts/posts';
import {runPostAction} from './post_actions';

test('a button or menu shows the choice below the attachment, or opens a dialog', () => {
    const chat = smallChat({siteUrl: ''});
    const {user, channel} = byName(chat);
    const actions = [
        {id: 'agree', name: 'Agree'},
        {id: 'day', name: 'Day', type: 'select', options: [{text: 'Monday', value: 'mon'}]},
        {id: 'ask', name: 'Ask', dialog: 'timeoff'},
    ];
    const draft = {channel_id: channel('planning').id, message: 'A vote', props: {attachments: [{actions}]}};
    const post = createPost(chat, user('ada'), draft);
    // Without `chosen`, a press acts like a button: the empty text matches no option, so the
    // footer falls back to the action's name, as in "ben: Agree".
    const press = (id: string, chosen = '', by = 'ben') => runPostAction(chat, user(by), post, id, chosen);

    expect(press('agree')).toEqual({});
    expect(post.props.attachments).toMatchObject([{footer: 'ben: Agree', actions}]);
    press('day', 'mon');
    expect(post.props.attachments).toMatchObject([{footer: 'ben: Monday'}]);
    // Whoever may see the user or channel gets its name in the footer. For "gil", who may not, the
    // id stays as it was sent, so the name doesn't leak.
    for (const [username, id, shown] of [
        ['ben', user('cleo').id, 'cleo'],
        ['ben', channel('budget').id, 'Budget'],
        ['gil', user('cleo').id, user('cleo').id],
        ['gil', channel('budget').id, channel('budget').id],
    ]) {
        press('agree', id, username);
        expect(post.props.attachments).toMatchObject([{footer: `${username}: ${shown}`}]);
    }
    expect(press('ask').trigger_id).toBeTruthy();
    expect(() => press('nothing')).toThrow('post_action');
});

test('finds a button between invalid attachments, which users can send', () => {
    const chat = smallChat({siteUrl: ''});
    const {user, channel} = byName(chat);
    // `null` is dropped, `actions: 1` counts as an empty list, and so does `options: 1`. The post
    // therefore keeps two of the three attachments after the press.
    const attachments = [null, {actions: 1}, {actions: [null, {id: 'agree', name: 'Agree', options: 1}]}];
    const draft = {channel_id: channel('planning').id, message: '', props: {attachments}};
    const post = createPost(chat, user('ben'), draft);
    runPostAction(chat, user('ben'), post, 'agree', '');
    expect(post.props.attachments).toMatchObject([{actions: 1}, {footer: 'ben: Agree'}]);
});
