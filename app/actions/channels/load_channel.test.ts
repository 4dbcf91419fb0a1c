import {expect, it} from 'vitest';
import {batchActions} from '@/store/actions';
import {getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getRoles} from '@/store/selectors/users/roles';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {fetchChannelAndMyMember, getChannelAndMyMember} from './load_channel';

const {chat, controls, signIn} = await startChat();
const {id} = byName(chat).channel('planning');

it('loads a channel with the membership and its roles, and leaves the store alone when that fails', async () => {
    const ada = await signIn('ada');
    controls.fail('GET /channels/:id', 404);
    expect((await ada.dispatch(getChannelAndMyMember(id))).error).toBeTruthy();
    controls.fail('GET /channels/:id/members/:user', 404);
    expect(await ada.dispatch(fetchChannelAndMyMember(id))).toEqual([]);

    const actions = await ada.dispatch(fetchChannelAndMyMember(id));
    expect(getMyChannelWithMember(ada.getState(), id)).toBeUndefined();
    ada.dispatch(batchActions(actions));
    const roles = getMyChannelWithMember(ada.getState(), id)?.member.roles.split(' ') ?? [];
    expect(roles.filter(role => role in getRoles(ada.getState()))).toEqual(['channel_user', 'channel_admin']);
});
