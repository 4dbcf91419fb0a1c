/*
 * Loads channels and the user's memberships from the server and stores them. An answer with a
 * team's memberships is compared with two states, the one at asking and the one at arrival, so
 * that a join, a leave, a reading or a post in between is not undone. This requires taking the
 * state before the call and reading it again afterwards. Lookups of a single channel skip the
 * comparison and store the answer as it comes. Wherever memberships are stored, the roles they
 * name are requested as well.
 */
import {type AsyncAction, bindClientFunc, serverCall} from '@/actions/frame';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import type {Client} from '@/client/client';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {roleNamesOf} from '@/model/roles/roles';
import {type ActionOf, batchActions} from '@/store/actions';
import type {MyChannel} from '@/store/selectors/channel_lists';
import {getAllChannels, getChannelsIdForTeam} from '@/store/selectors/channels';
import {getCurrentUserId, getMyChannelMemberships} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {findMyChannel} from './reading_records';

interface MyChannels {
    channels: ChannelRecord[];
    members: ChannelMemberRecord[];
}

/** Asks for the user's channels of a team, and for what was archived since the app was last in touch. */
export const askForMyChannels =
    ({websocket}: GlobalState, teamId: string) =>
    (client: Client): Promise<[ChannelRecord[], ChannelMemberRecord[]]> => {
        // What was archived before the present connection began is news as well.
        const since = Math.min(websocket.lastConnectAt, websocket.lastDisconnectAt);
        // With a last connection at 500 and a last disconnection at 300, `since` is 300. Both
        // requests run at once, and if either fails the whole call fails, so channels are not
        // stored without their memberships.
        return Promise.all([client.getMyChannels(teamId, true, since), client.getMyChannelMembers(teamId)]);
    };

/** An answer, with what changed here while it was on its way: it may know nothing of that. */
function withNews<T extends object>(received: T, asked?: T, now?: T): T {
    // A field is news if its value differs from the one at asking. With a header that went from
    // `a` to `b` here and a name that is new in the answer, the result has header `b` and the new
    // name. Values are compared by identity, so a nested object that was replaced counts as
    // changed.
    const isNews = ([field, value]: [string, unknown]) => value !== asked?.[field as keyof T];
    // Without news this returns `received` itself, not a copy, and `withNewReading` relies on that
    // to tell that nothing changed. A record missing from either state also leaves the answer as
    // it is.
    return asked && now && asked !== now
        ? {...received, ...Object.fromEntries(Object.entries(now).filter(isNews))}
        : received;
}

/** How much was written in a channel only grows, and either side may know of posts that the other has missed. */
function withNewPosts(received: ChannelRecord, asked?: ChannelRecord, now?: ChannelRecord): ChannelRecord {
    if (!asked || !now || asked === now) {
        return received;
    }
    // The store knows of a post that is newer than the newest one in the answer.
    const isLate = now.last_post_at > received.last_post_at;
    // If the store went from 15 to 16 with a late post and the answer says 15, the result is
    // max(16, 15 + 1) = 16. If the answer says 17, because the store had missed posts, it is 18.
    // Without a late post the larger number stands, so a post known to both sides is not counted
    // twice.
    const count = (field: 'total_msg_count' | 'total_msg_count_root') =>
        Math.max(now[field], received[field] + Number(isLate && now[field] > asked[field]));
    // The three fields after the spread must stay there: `withNews` would otherwise put the
    // store's own totals in place of the merged ones.
    return {
        ...withNews(received, asked, now),
        last_post_at: Math.max(now.last_post_at, received.last_post_at),
        total_msg_count: count('total_msg_count'),
        total_msg_count_root: count('total_msg_count_root'),
    };
}

/** Whoever has read the channel meanwhile has read all that the answer tells of. */
function withNewReading(
    received: ChannelMemberRecord,
    channel?: ChannelRecord,
    asked?: ChannelMemberRecord,
    now?: MyChannel,
): ChannelMemberRecord {
    const member = withNews(received, asked, now?.member);
    // Either nothing changed, or there is too little to judge the reading by, as when the user
    // joined during the request.
    if (member === received || !asked || !channel || !now) {
        return member;
    }
    const {mention_count, mention_count_root, msg_count, last_viewed_at} = now.member;
    // A new mention alone changes neither of these fields, so it is not mistaken for a reading.
    const wasViewed = msg_count !== asked.msg_count || last_viewed_at !== asked.last_viewed_at;
    // Reading up to the stored total counts as reading up to the answer's total too: with 15 posts
    // and 13 read in the answer, `msg_count` becomes 15 and nothing is unread. The mention counts
    // are copied explicitly because `withNews` misses them when they are the same as at asking,
    // for example 0 then and 0 now against 2 in the answer.
    return wasViewed && msg_count >= now.channel.total_msg_count
        ? {
              ...member,
              msg_count: channel.total_msg_count,
              msg_count_root: channel.total_msg_count_root,
              mention_count,
              mention_count_root,
          }
        : member;
}

/** Brings an answer up to date with what happened while it was on its way. */
export function reconcile(
    asked: GlobalState,
    now: GlobalState,
    teamId: string,
    received: {channels?: ChannelRecord[]; members: ChannelMemberRecord[]},
) {
    // A channel in `had` but not in `has` was left during the request, and its membership is
    // dropped from the answer. One in neither is new to this client and is kept.
    const had = getMyChannelMemberships(asked);
    const has = getMyChannelMemberships(now);
    const channels = (received.channels ?? []).map(channel =>
        withNewPosts(channel, getAllChannels(asked)[channel.id], getAllChannels(now)[channel.id]),
    );
    // The merged channels take precedence over the stored ones. When the answer has memberships
    // alone, the stored totals serve for judging what was read.
    const stored = {...getAllChannels(now), ...Object.fromEntries(channels.map(channel => [channel.id, channel]))};
    // `known` is drawn from the state at asking, so a channel joined during the request is not in
    // it, and its absence from the answer does not end the membership.
    return {
        channels,
        // Without what the user left meanwhile.
        members: received.members
            .filter(({channel_id: id}) => id in has || !(id in had))
            .map(member => {
                const {channel_id: id} = member;
                return withNewReading(member, stored[id], had[id], findMyChannel(now, id));
            }),
        /** Channels whose stored membership is over when the answer lacks it. */
        known: getChannelsIdForTeam(asked, teamId).filter(id => id in had),
    };
}

type Reconciled = Pick<ReturnType<typeof reconcile>, 'members' | 'known'>;

/** Puts a team's memberships in place of those in the store. */
const receivedMembers = (now: GlobalState, {members, known}: Reconciled): ActionOf<'RECEIVED_MY_CHANNEL_MEMBERS'> => ({
    type: 'RECEIVED_MY_CHANNEL_MEMBERS',
    data: members,
    remove: known,
    currentUserId: getCurrentUserId(now),
});

export const fetchMyChannelsAndMembers =
    (teamId: string): AsyncAction<MyChannels> =>
    async (dispatch, getState) => {
        dispatch({type: 'CHANNELS_REQUEST'});
        // Has to be taken before the request is sent, since whatever differs from it later is
        // treated as news.
        const asked = getState();
        const {data, error} = await dispatch(
            serverCall(askForMyChannels(asked, teamId), {onFailure: 'CHANNELS_FAILURE'}),
        );
        if (!data) {
            return {error};
        }
        const [channels, members] = data;
        const reconciled = reconcile(asked, getState(), teamId, {channels, members});
        // Channels and memberships go out in one batch, so that the memberships do not arrive
        // ahead of the channels they belong to.
        dispatch(
            batchActions([
                {type: 'RECEIVED_CHANNELS', data: reconciled.channels},
                {type: 'CHANNELS_SUCCESS'},
                receivedMembers(getState(), reconciled),
            ]),
        );
        dispatch(loadRolesIfNeeded(roleNamesOf(members)));
        // Returns the server's answer without the merging. Whoever needs the current memberships
        // has to read them from the store.
        return {data: {channels, members}};
    };

export const getMyChannelMembers =
    (teamId: string): AsyncAction<ChannelMemberRecord[]> =>
    async (dispatch, getState) => {
        const asked = getState();
        const result = await dispatch(serverCall(client => client.getMyChannelMembers(teamId)));
        if (result.data) {
            // No channels are passed, so `reconciled.channels` is empty and just the memberships
            // are stored.
            const reconciled = reconcile(asked, getState(), teamId, {members: result.data});
            dispatch(receivedMembers(getState(), reconciled));
            dispatch(loadRolesIfNeeded(roleNamesOf(result.data)));
        }
        return result;
    };

/**
 * Stores the answer over what is there, without the comparison that the team-wide loaders make.
 */
const fetchChannel = (clientFunc: (client: Client) => Promise<ChannelRecord>) =>
    bindClientFunc<ChannelRecord>({clientFunc, onSuccess: 'RECEIVED_CHANNEL', onFailure: 'CHANNELS_FAILURE'});

export const getChannel = (channelId: string) => fetchChannel(client => client.getChannel(channelId));

export const getChannelByName = (teamId: string, channelName: string, includeDeleted = false) =>
    fetchChannel(client => client.getChannelByName(teamId, channelName, includeDeleted));

export const getChannelByNameAndTeamName =
    (teamName: string, channelName: string, includeDeleted = false): AsyncAction<ChannelRecord> =>
    async dispatch => {
        const {data: team, error} = await dispatch(
            serverCall(client => client.getTeamByName(teamName), {onFailure: 'GET_TEAMS_FAILURE'}),
        );
        // Without the team there is no id to look the channel up with, so the second request is
        // not made.
        if (!team) {
            return {error};
        }
        // Calls the server directly instead of using `fetchChannel`, which would store the channel
        // on its own before the team.
        const result = await dispatch(
            serverCall(client => client.getChannelByName(team.id, channelName, includeDeleted), {
                onFailure: 'CHANNELS_FAILURE',
            }),
        );
        if (result.data) {
            // The team is stored along with the channel, so a link to a channel that is not found
            // leaves neither behind.
            dispatch(
                batchActions([
                    {type: 'RECEIVED_TEAM', data: team},
                    {type: 'RECEIVED_CHANNEL', data: result.data},
                ]),
            );
        }
        return result;
    };

/** Stores a channel with the user's membership, and what the user may do there. */
export const receiveMyChannel =
    ({channel, member}: MyChannel): Thunk =>
    dispatch => {
        dispatch(
            batchActions([
                {type: 'RECEIVED_CHANNEL', data: channel},
                {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
            ]),
        );
        dispatch(loadRolesIfNeeded(roleNamesOf([member])));
    };

export const getChannelAndMyMember =
    (channelId: string): AsyncAction<MyChannel> =>
    async dispatch => {
        const result = await dispatch(
            serverCall(
                async client => {
                    // Fails as a whole if either request does, so a channel is not stored here
                    // without the membership.
                    const [channel, member] = await Promise.all([
                        client.getChannel(channelId),
                        client.getMyChannelMember(channelId),
                    ]);
                    return {channel, member};
                },
                {onFailure: 'CHANNELS_FAILURE'},
            ),
        );
        if (result.data) {
            dispatch(receiveMyChannel(result.data));
        }
        return result;
    };

/** The time zones of a channel's members, each once. */
export const getChannelTimezones = (channelId: string) => serverCall(client => client.getChannelTimezones(channelId));

/**
 * A plain action that changes the selection in the store; it loads nothing and does not check that
 * the channel is there.
 */
export const selectChannel = (channelId: string): ActionOf<'SELECT_CHANNEL'> => ({
    type: 'SELECT_CHANNEL',
    data: channelId,
});
