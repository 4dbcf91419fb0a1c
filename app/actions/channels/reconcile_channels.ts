import type {Client} from '@/client/client';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {getChannelsIdForTeam} from '@/store/selectors/channels/channels';
import {getMyChannelMemberships} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/** Asks for the user's channels of a team, and for what was archived since the app was last in touch. */
export const askForMyChannels =
    ({websocket}: GlobalState, teamId: string) =>
    (client: Client): Promise<[ChannelRecord[], ChannelMemberRecord[]]> => {
        // What was archived before the present connection began is news as well.
        const since = Math.min(websocket.lastConnectAt, websocket.lastDisconnectAt);
        return Promise.all([client.getMyChannels(teamId, true, since), client.getMyChannelMembers(teamId)]);
    };

type Reading = Pick<
    ChannelMemberRecord,
    'msg_count' | 'msg_count_root' | 'mention_count' | 'mention_count_root' | 'last_viewed_at'
>;

const readingOf = (member: ChannelMemberRecord): Reading => {
    const {msg_count, msg_count_root, mention_count, mention_count_root, last_viewed_at} = member;
    return {msg_count, msg_count_root, mention_count, mention_count_root, last_viewed_at};
};

const hasReadOn = (asked: ChannelMemberRecord, now: ChannelMemberRecord): boolean => {
    const before = readingOf(asked);
    return Object.entries(readingOf(now)).some(([field, value]) => value !== before[field as keyof Reading]);
};

/** An answer, with what changed here while it was on its way: it may know nothing of that. */
function withNews<T extends object>(received: T, asked?: T, now?: T): T {
    const isNews = ([field, value]: [string, unknown]) => value !== asked?.[field as keyof T];
    return asked && now && asked !== now
        ? {...received, ...Object.fromEntries(Object.entries(now).filter(isNews))}
        : received;
}

interface Answer {
    asked: GlobalState;
    /** The channels of which the server did not know yet how far the user had read when it was asked. */
    beingRead: string[];
    members: ChannelMemberRecord[];
}

/** Brings the user's memberships in a team's channels up to date with what happened while they were on their way. */
export function reconcile(now: GlobalState, teamId: string, {asked, beingRead, members}: Answer) {
    const had = getMyChannelMemberships(asked);
    const has = getMyChannelMemberships(now);
    const isOutdated = ({channel_id: id}: ChannelMemberRecord): boolean => {
        const before = had[id];
        const stored = has[id];
        return beingRead.includes(id) || Boolean(before && stored && hasReadOn(before, stored));
    };
    return {
        // Without what the user left meanwhile.
        members: members
            .filter(({channel_id: id}) => id in has || !(id in had))
            .map(member => {
                const stored = has[member.channel_id];
                const current = withNews(member, had[member.channel_id], stored);
                return stored && isOutdated(member) ? {...current, ...readingOf(stored)} : current;
            }),
        /** Channels whose stored membership is over when the answer lacks it. */
        known: getChannelsIdForTeam(asked, teamId).filter(id => id in had),
        /** Channels to ask for again, as nobody knows how much the answer knew. */
        outdated: members.filter(isOutdated).map(({channel_id}) => channel_id),
    };
}
