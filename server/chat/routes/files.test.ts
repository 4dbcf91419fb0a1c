import {afterAll, beforeAll, expect, test} from 'vitest';
import {byName} from '../by_name';
import {createPost, deletePost} from '../rules/posts';
import {createSession} from '../rules/sessions';
import {type ChatServer, startChatServer} from '../server';

let server: ChatServer;
beforeAll(async () => {
    server = await startChatServer();
});
afterAll(() => server.close());

/** The first bytes of a PNG picture of 3 by 2 pixels. */
const PICTURE = Buffer.from('89504e470d0a1a0a0000000d49484452000000030000000208000000', 'hex');

test('an uploaded picture is open to its channel for as long as its post stands', async () => {
    const {chat, url} = server;
    const {user, channel} = byName(chat);
    const get = (username: string, path: string, headers = {}) => {
        const {token} = createSession(chat, user(username));
        return fetch(`${url}/api/v4/files${path}`, {headers: {Authorization: `Bearer ${token}`, ...headers}});
    };
    const form = new FormData();
    form.append('channel_id', channel('budget').id);
    form.append('client_ids', 'uid1');
    form.append('files', new File([PICTURE], 'r%C3%A9sum%C3%A9%202.png', {type: 'image/png'}));
    const answer = await fetch(`${url}/api/v4/files`, {
        method: 'POST',
        headers: {Authorization: `Bearer ${createSession(chat, user('ben')).token}`},
        body: form,
    });
    const {file_infos, client_ids} = await answer.json();
    expect([answer.status, client_ids]).toEqual([201, ['uid1']]);
    expect(file_infos).toMatchObject([{name: 'résumé 2.png', extension: 'png', size: 28, width: 3, height: 2}]);
    const [{id}] = file_infos;

    const post = createPost(chat, user('ben'), {channel_id: channel('budget').id, message: '', file_ids: [id]});
    expect(Buffer.from(await (await get('ada', `/${id}`)).arrayBuffer())).toEqual(PICTURE);
    expect((await get('cleo', `/${id}/preview`)).status).toBe(403);

    const part = await get('ada', `/${id}`, {Range: 'bytes=1-3'});
    expect([part.status, part.headers.get('content-range'), await part.text()]).toEqual([206, 'bytes 1-3/28', 'PNG']);

    const {link} = await (await get('ben', `/${id}/link`)).json();
    expect((await fetch(link)).status).toBe(200);
    expect((await fetch(`${link}x`)).status).toBe(404);

    deletePost(chat, post);
    expect((await get('ada', `/${id}`)).status).toBe(404);
    expect((await fetch(link)).status).toBe(404);
});
