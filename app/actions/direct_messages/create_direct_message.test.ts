/*
 * Checks how conversations are created, opened and shown, by running the real actions against a
 * chat server that all tests here share. Each test signs in its own app, so the stores are
 * separate, while channels and preferences saved on the server carry over from one test to the
 * next.
 */
import {expect, it} from 'vitest';
import {makeDirectChannel, makeGroupChannel} from '@/actions/direct_messages/create_direct_message';
import {createPost} from '@/actions/posts/send_post';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getMyPreferences, getVisibleGroupIds, getVisibleTeammate} from '@/store/selectors/settings/preferences';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import {byName} from '../../../server/chat/by_name';
import {getMember} from '../../../server/chat/rules/channels/channel_access';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {watchTraffic} from '../../../test/support/traffic';

const {chat, controls, signIn} = await startChat();
const {user} = byName(chat);
const [ada, ben, cleo, gil] = [user('ada').id, user('ben').id, user('cleo').id, user('gil').id];

it('loads the membership of an existing conversation, and requests it only once', async () => {
    const app = await signIn('ben');
    const {take} = watchTraffic(app);
    const {data: channel} = await app.dispatch(makeDirectChannel(ada, false));
    const id = channel?.id ?? '';
    // The expected counts come from the server's own record. Requiring `msg_count` above 0 makes
    // sure that the conversation has been read in, so a freshly built membership could not pass
    // unnoticed.
    const {msg_count, mention_count} = getMember(chat, id, ben);
    expect(msg_count).toBeGreaterThan(0);
    expect(getMyChannelMember(app.getState(), id)).toMatchObject({msg_count, mention_count});
    expect(getUserIdsInChannels(app.getState())[id]).toEqual(new Set([ben, ada]));
    expect(getCurrentChannelId(app.getState())).toBe('');

    // Drops the traffic of the first call, so that the check below sees only the second.
    take();
    // Removes the preferences from the app's store only. The conversation is hidden again while
    // its channel and membership stay known, which leads `makeDirectChannel` past the creation.
    app.dispatch({type: 'DELETED_PREFERENCES', data: Object.values(getMyPreferences(app.getState()))});
    await app.dispatch(makeDirectChannel(ada));
    expect(take().requests).not.toContain('POST /channels/direct');
    expect(getVisibleTeammate(app.getState())).toEqual([ada]);
    expect(getCurrentChannelId(app.getState())).toBe(id);
});

it('opens the conversation that was requested last', async () => {
    const app = await signIn('ada');
    // Makes the group, though requested first, answer after the direct channel. It must then
    // appear in the sidebar without taking over as the current channel.
    controls.delay('POST /channels/group', 30);
    const [group, direct] = await Promise.all([
        app.dispatch(makeGroupChannel([ben, gil])),
        app.dispatch(makeDirectChannel(cleo)),
    ]);
    expect(getVisibleGroupIds(app.getState())).toContain(group.data?.id);
    expect(getCurrentChannelId(app.getState())).toBe(direct.data?.id);

    // A refused creation returns no data, so the channel that was open stays open.
    controls.fail('POST /channels/group', 403);
    expect((await app.dispatch(makeGroupChannel([ben, cleo, gil]))).error).toBeTruthy();
    expect(getCurrentChannelId(app.getState())).toBe(direct.data?.id);
});

it('shows a conversation in the sidebar once the user writes there, also if the first request for that failed', async () => {
    const app = await signIn('ben');
    await connect(app);
    controls.fail('PUT /users/:id/preferences');
    const {data: channel} = await app.dispatch(makeDirectChannel(gil));
    // Polled, because `createDirectChannel` does not wait for the preference to be saved: the
    // result is there before the failure has taken effect.
    await expect.poll(() => getVisibleTeammate(app.getState())).not.toContain(gil);
    await app.dispatch(createPost({channel_id: channel?.id ?? '', message: 'Hello'}));
    await expect.poll(() => getVisibleTeammate(app.getState())).toContain(gil);
});
