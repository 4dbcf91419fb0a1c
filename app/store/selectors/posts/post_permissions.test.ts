/*
 * Asks `canGetPublicLinks` about one and the same post of the planning channel, with the state
 * that each of two users of one chat gets, and expects true for ben and false for gil.
 */
import {expect, it} from 'vitest';
import {byName} from '../../../../server/chat/by_name';
import {startChat} from '../../../../test/support/chat';
import {openTeam} from '../../../../test/support/open_team';
import {canGetPublicLinks} from './post_permissions';

const chat = await startChat();

it('offers public links to files only to those who get them from the server', async () => {
    const {channel} = byName(chat.chat);
    const post = [...chat.chat.db.posts.values()].find(({channel_id}) => channel_id === channel('planning').id);
    const canGet = async (username: string) => canGetPublicLinks((await openTeam(chat, username)).getState(), post);
    expect([await canGet('ben'), await canGet('gil')]).toEqual([true, false]);
});
