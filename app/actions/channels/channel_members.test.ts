/*
 * Plays one user's channel actions against the chat that startChat sets up, and checks what the
 * client's store holds afterwards. The tests share that chat and its controls, and each gets a
 * signed-in client inside a channel through open. Where a refusal is tested, a failure is set for
 * a route first; it hits a single request, so the same action goes through when it is dispatched
 * again.
 */
import {expect, it} from 'vitest';
import {favoriteChannel, unfavoriteChannel} from '@/actions/sidebar/favorite_channel';
import {fetchMyCategories} from '@/actions/sidebar/load_categories';
import {isFavoriteChannel} from '@/model/channels/channels';
import {getAllChannels, getChannelStats, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getCategoriesWhere} from '@/store/selectors/sidebar/categories';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import {byName} from '../../../server/chat/by_name';
import {getMember} from '../../../server/chat/rules/channels/channel_access';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {meanwhile} from '../../../test/support/meanwhile';
import {
    addChannelMember,
    handleAddChannelMembers,
    handleRemoveChannelMembers,
    removeChannelMember,
} from './channel_members';
import {getChannelStats as loadChannelStats} from './channel_stats';
import {joinChannel} from './join_channel';
import {leaveChannel} from './leave_channel';

const {chat, controls, signIn} = await startChat();
const {user, channel} = byName(chat);
const [adaId, benId] = [user('ada').id, user('ben').id];

/**
 * Waits for the sidebar categories too, because a test that compares a channel's place in the
 * sidebar needs them in the store beforehand.
 */
async function open(name: string) {
    const ada = await enterChannel(await signIn('ada'), name);
    await ada.dispatch(fetchMyCategories(ada.teamId));
    return ada;
}

it('finds a conversation by its name without joining it', async () => {
    const ada = await open('planning');
    // The name joins both ids in sorted order, so it is the same from whichever side it is built:
    // 'b' and 'a' give 'a__b'.
    const name = [adaId, benId].sort().join('__');
    const {data} = await ada.dispatch(joinChannel(adaId, {teamId: ada.teamId, channelName: name}));
    expect(data?.member).toEqual(getMember(chat, channel(name).id, adaId));
});

it('restores a channel and its place in the sidebar when the server refuses to let the user leave', async () => {
    const ada = await open('planning');
    const budget = channel('budget');
    // Reads the store anew at each call. Comparing whole categories, and not just whether they
    // list the channel, also checks its position among the others.
    const describe = () => {
        const state = ada.getState();
        return [
            getAllChannels(state)[budget.id],
            getMyChannelMember(state, budget.id),
            getCategoriesWhere(state, ({channel_ids}) => channel_ids.includes(budget.id)),
        ];
    };
    const before = describe();
    controls.fail('DELETE /channels/:id/members/:user', 403);
    // Not awaited yet, so that the store can be examined while the request is on its way.
    const leaving = ada.dispatch(leaveChannel(budget));
    await ada.until(state => !getMyChannelMember(state, budget.id));
    expect(describe()).toEqual([undefined, undefined, []]);
    expect(await leaving).toEqual({error: expect.objectContaining({status_code: 403})});
    expect(describe()).toEqual(before);

    await ada.dispatch(leaveChannel(budget));
    expect(describe()).toEqual([undefined, undefined, []]);
    expect((await ada.dispatch(leaveChannel(budget))).error).toBeTruthy();
});

it('leaves a channel that the user is still joining', async () => {
    const ada = await open('planning');
    const {id} = channel('off-topic');
    const joining = ada.dispatch(joinChannel(adaId, {channelId: id}));
    expect((await ada.dispatch(leaveChannel({id}))).error).toBeUndefined();
    // A late answer to the join could put the membership back, so the check has to come after it.
    await joining;
    expect(getMyChannelMember(ada.getState(), id)).toBeUndefined();
});

it('adds and removes other members', async () => {
    const ada = await open('planning');
    const {id} = user('cleo');
    const stats = await ada.client.getChannelStats(ada.channelId);
    // Puts a known count into the store to measure from. With 5 members in it, one addition makes
    // 6, and describe gives 6 - 5 = 1.
    ada.dispatch({type: 'RECEIVED_CHANNEL_STATS', data: stats});
    const describe = () => [
        getUserIdsInChannels(ada.getState())[ada.channelId]?.has(id),
        (getChannelStats(ada.getState(), ada.channelId)?.member_count ?? 0) - stats.member_count,
    ];
    expect((await ada.dispatch(addChannelMember(ada.channelId, id))).data?.user_id).toBe(id);
    expect(describe()).toEqual([true, 1]);
    controls.fail('DELETE /channels/:id/members/:user');
    expect((await ada.dispatch(removeChannelMember(ada.channelId, id))).error).toBeTruthy();
    expect(describe()).toEqual([true, 1]);
    await ada.dispatch(removeChannelMember(ada.channelId, id));
    expect(describe()).toEqual([false, 0]);
});

it('adds and removes several members, and tells whose request failed', async () => {
    const ada = await open('planning');
    const ids = [user('cleo').id, 'nobody'];
    const failed = (results: Array<{error?: unknown}>) => results.map(({error}) => error !== undefined);
    const isMember = () => getUserIdsInChannels(ada.getState())[ada.channelId]?.has(user('cleo').id);
    // The results keep the order of the ids, and the failure for one id does not keep the other
    // user out.
    expect(failed(await ada.dispatch(handleAddChannelMembers(ada.channelId, ids)))).toEqual([false, true]);
    expect(isMember()).toBe(true);
    // Somebody who is not a member any more counts as removed.
    expect(failed(await ada.dispatch(handleRemoveChannelMembers(ada.channelId, ids)))).toEqual([false, false]);
    expect(isMember()).toBe(false);
});

it('counts a new member once if the event about it arrives before the answer', async () => {
    const ada = await open('planning');
    await connect(ada);
    const getCount = () => getChannelStats(ada.getState(), ada.channelId)?.member_count ?? 0;
    await ada.dispatch(loadChannelStats(ada.channelId));
    const count = getCount() + 1;
    // Waits for the count as raised by the event alone, before the answer to the request adds to
    // it.
    meanwhile(ada, () => ada.until(() => getCount() === count), '/members');
    await ada.dispatch(handleAddChannelMembers(ada.channelId, [user('cleo').id]));
    // Nobody waits for the reload of the stats, so the count may be one too high for a moment: 5
    // members may show as 7 before it settles at 6.
    await expect.poll(getCount).toBe(count);
});

it.each(['false', 'true'])('makes a channel a favourite, with the old sidebar: %s', async EnableLegacySidebar => {
    controls.changeConfig({EnableLegacySidebar});
    const ada = await open('planning');
    const isFavorite = () => isFavoriteChannel(getMyPreferences(ada.getState()), ada.channelId);
    // Signs the same user in a second time, so that the answer comes from what the server has kept
    // and not from the first store.
    const isFavoriteElsewhere = async () => {
        const {getState} = await signIn('ada');
        return isFavoriteChannel(getMyPreferences(getState()), ada.channelId);
    };
    // Each sidebar saves a favourite through a different route, so the failure has to be set on
    // the one in use.
    controls.fail(
        EnableLegacySidebar === 'true'
            ? 'PUT /users/:id/preferences'
            : 'PUT /users/:id/teams/:team/channels/categories',
    );
    expect((await ada.dispatch(favoriteChannel(ada.channelId))).error).toBeTruthy();
    expect(isFavorite()).toBe(false);
    await ada.dispatch(favoriteChannel(ada.channelId));
    expect([isFavorite(), await isFavoriteElsewhere()]).toEqual([true, true]);
    await ada.dispatch(unfavoriteChannel(ada.channelId));
    expect([isFavorite(), await isFavoriteElsewhere()]).toEqual([false, false]);
});
