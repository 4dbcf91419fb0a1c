import {setTimeout as sleep} from 'node:timers/promises';
import {expect, it, vi} from 'vitest';
import {getUser} from '@/store/selectors/users/users';
import {createUser} from '../../../../server/chat/rules/users/users';
import {PASSWORD} from '../../../../server/sample/small';
import {startChat} from '../../../../test/support/chat';
import {enterChannel} from '../../../../test/support/enter_channel';
import {completePosts} from './complete_post';

const {chat, controls, signIn} = await startChat();

it('loads the authors of all posts together that arrive during a load', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const post = ada.find('Monday is fine.');
    const [first = '', ...others] = ['uma', 'vic', 'wes'].map(
        username => createUser(chat, {username, password: PASSWORD}).id,
    );
    const request = vi.spyOn(ada.client, 'getProfilesByIds');
    controls.hold('POST /users/ids');
    for (const user_id of [first, ...others]) {
        ada.dispatch(completePosts({...post, user_id}));
        // Ends the burst.
        await sleep(50);
    }
    controls.release('POST /users/ids');
    await ada.until(state => others.every(id => getUser(state, id)));
    expect(request.mock.calls.map(([ids]) => ids)).toEqual([[first], others]);
});
