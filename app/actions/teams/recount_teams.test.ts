import {setTimeout as sleep} from 'node:timers/promises';
import {expect, it} from 'vitest';
import {getTeamMemberships} from '@/store/selectors/teams';
import {byName} from '../../../server/chat/by_name';
import {createChannel} from '../../../server/chat/rules/channels/channels';
import {viewChannel} from '../../../server/chat/rules/channels/reading';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {openTeam} from '../../../test/support/open_team';

const server = await startChat();
const {chat} = server;
const {user, team} = byName(chat);
const [ada, ben] = [user('ada'), user('ben')];
const beta = team('beta').id;

it.each<
    [
        string,
        (postMessage: (author: typeof ben, message: string) => void, read: () => void) => unknown,
        mentions: number,
    ]
>([
    [
        'several mentions arrive in a burst',
        postMessage => ['1', '2', '3'].map(word => postMessage(ben, `${word} @ada`)),
        3,
    ],
    [
        'the user reads a part of them on another device',
        (postMessage, read) => {
            postMessage(ben, '@ada, hello');
            read();
            postMessage(ben, '@ada?');
        },
        1,
    ],
    [
        'the user answers on another device',
        postMessage => {
            postMessage(ben, '@ada, hello');
            postMessage(ada, 'Yes?');
        },
        0,
    ],
])('updates the unread counts of another team when %s', async (_how, happen, mentions) => {
    const channel = createChannel(chat, ada, {team_id: beta, type: 'O', name: `c${mentions}`, display_name: 'New'});
    const app = await openTeam(server, 'ada');
    await connect(app);
    const {environment} = app.client;
    const {fetch = globalThis.fetch} = environment;
    environment.fetch = async (...request) => {
        await sleep(20);
        return fetch(...request);
    };
    const countMentions = () => getTeamMemberships(app.getState())[beta]?.mention_count;
    await happen(
        (author, message) => createPost(chat, author, {channel_id: channel.id, message}),
        () => viewChannel(chat, ada, channel),
    );
    await app.settle();
    await expect.poll(countMentions).toBe(mentions);
    viewChannel(chat, ada, channel);
    await expect.poll(countMentions).toBe(0);
});
