import {letTypeAhead} from '@platform/typed_ahead';
import {joinChannel} from '@/actions/channels/join_channel';
import {handleSelectChannel, startNavigation} from '@/actions/channels/switch_channel';
import {tell} from '@/alerts/alerts';
import type {ChannelRecord} from '@/model/channels/types';
import {dismissAllModalsAndPopToRoot} from '@/navigation/helpers';
import {Navigation} from '@/navigation/service';
import {depth} from '@/navigation/state';
import {useDispatch, useSelector, useStore} from '@/store/react';
import {getChannelsNameMapInTeam} from '@/store/selectors/channels/channel_lists';
import {getMyChannelMember, getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import {getTeamUrl} from '@/store/selectors/teams';
import styles from './mentions.module.css';
import {TextLink} from './text_link';
import {findByTypedName} from './typed_names';

/** Channels by name. Those from a message's `channel_mentions` may have no more than a `display_name`. */
export type ChannelMentions = Record<string, Partial<ChannelRecord>>;

/**
 * Finds a channel by its name in a message, which may end with "_" or "-" as punctuation. If several maps contain the
 * name, the first one is used.
 */
export const getChannelFromChannelName = (
    channelName: string,
    ...channelsByName: ChannelMentions[]
): Partial<ChannelRecord> | undefined =>
    findByTypedName(
        channelName,
        /[_-]$/,
        name => channelsByName.find(channels => Object.hasOwn(channels, name))?.[name],
    );

export interface ChannelLinkProps {
    /** The name in the message without the "~". It may end with punctuation that doesn't belong to the name. */
    channelName: string;
    channelMentions?: ChannelMentions;
    /** The post with the link, which may be from another team than the current one. */
    postId?: string;
    /** Called after a tap has opened the channel, for example to close a modal. */
    onChannelLinkPress?: (channel: Partial<ChannelRecord>) => void;
}

/**
 * A link that closes all screens above the main one and opens a channel. Joins the channel first if the user is not a
 * member, and an alert says if that fails. If the user is writing by then, or has another channel or screen open, the
 * channel stays closed. Plain text if the channel is unknown.
 */
export function ChannelLink({channelName, channelMentions = {}, postId = '', onChannelLinkPress}: ChannelLinkProps) {
    const dispatch = useDispatch();
    const {getState} = useStore();
    const teamId = useSelector(state => getTeamIdOfChannel(state, getPost(state, postId)?.channel_id ?? ''));
    const channel = useSelector(state =>
        getChannelFromChannelName(channelName, getChannelsNameMapInTeam(state, teamId), channelMentions),
    );
    const teamUrl = useSelector(state => getTeamUrl(state, channel?.team_id || teamId));
    if (!channel) {
        return `~${channelName}`;
    }

    const {name, display_name: displayName} = channel;
    const shortName = name ?? channelName;
    const join = async () => {
        const userId = getCurrentUserId(getState());
        const {data, error} = await dispatch(joinChannel(userId, {teamId, channelName: shortName}));
        if (!data) {
            tell({text: 'mobile.join_channel.error', values: {displayName}, error});
        }
        return data?.channel;
    };
    const open = async () => {
        await dismissAllModalsAndPopToRoot();
        const isLatest = dispatch(startNavigation(() => depth(Navigation.getState()) === 0));
        const isMember = channel.id && getMyChannelMember(getState(), channel.id);
        const target = isMember ? channel : await join();
        if (target?.id && isLatest()) {
            dispatch(handleSelectChannel(target.id));
            onChannelLinkPress?.(target);
        }
    };
    return (
        <>
            {/* `pasteAsTyped` reads the part behind "#". */}
            <TextLink
                href={`${teamUrl}/channels/${shortName}#~${shortName}`}
                className={styles.mention}
                onPress={() => letTypeAhead(open())}
            >
                ~{displayName}
            </TextLink>
            {name && channelName.slice(name.length)}
        </>
    );
}
