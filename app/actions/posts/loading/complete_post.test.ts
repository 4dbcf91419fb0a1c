/*
 * Checks how `completePosts` bundles requests for authors while the answer to an earlier one is
 * held back. The users are created after Ada has signed in, so each copy of the post has an author
 * whose profile must be requested.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import {expect, it, vi} from 'vitest';
import {login} from '@/actions/session/login';
import {clearStore} from '@/actions/session/remove_user_data';
import {getUser} from '@/store/selectors/users/users';
import {createUser} from '../../../../server/chat/rules/users/users';
import {PASSWORD} from '../../../../server/sample/small';
import {startChat} from '../../../../test/support/chat';
import {enterChannel} from '../../../../test/support/enter_channel';
import {completePosts} from './complete_post';

const {chat, controls, signIn} = await startChat();

it('loads the authors of all posts together that arrive during a load, but not for the next user', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const post = ada.find('Monday is fine.');
    const [first = '', second = '', third = '', fourth = '', fifth = ''] = ['uma', 'vic', 'wes', 'xia', 'yan'].map(
        username => createUser(chat, {username, password: PASSWORD}).id,
    );
    const request = vi.spyOn(ada.client, 'getProfilesByIds');
    // Each pause outlasts the 20 ms burst, so sharing a request can only come from the load that
    // is still held.
    const receiveSlowly = async (...authorIds: string[]) => {
        controls.hold('POST /users/ids');
        for (const user_id of authorIds) {
            ada.dispatch(completePosts({...post, user_id}));
            // Ends the burst.
            await sleep(50);
        }
    };
    await receiveSlowly(first, second, third);
    controls.release('POST /users/ids');
    await ada.until(state => getUser(state, second) && getUser(state, third));
    // Three posts make two requests: the first starts at once, and the other two wait for it
    // together.
    expect(request.mock.calls.map(([ids]) => ids)).toEqual([[first], [second, third]]);

    await receiveSlowly(fourth, fifth);
    // The fifth author is still waiting behind the held fourth one when Ada's data is cleared.
    ada.dispatch(clearStore());
    controls.release('POST /users/ids');
    await ada.dispatch(login('ben', PASSWORD));
    ada.dispatch(completePosts({...post, user_id: first}));
    await ada.until(state => getUser(state, first));
    expect(request.mock.calls.flat(2)).not.toContain(fifth);
});
