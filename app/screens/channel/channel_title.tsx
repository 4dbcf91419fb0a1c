import {ChannelIcon} from '@/components/channels/channel_icon';
import {ChannelStates} from '@/components/channels/channel_states';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {CustomStatusEmoji} from '@/components/users/custom_status_emoji';
import {useText} from '@/i18n/use_text';
import {isArchivedChannel, isDirectChannel} from '@/model/channels/channels';
import {useSelector} from '@/store/react';
import {getCurrentChannel, isCurrentChannelMuted} from '@/store/selectors/channels/channels';
import {getGuestNoticeId} from '@/store/selectors/channels/guest_notice';
import {getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {sameFields} from '@/utils/records';
import styles from './channel_title.module.css';
import {useAnnouncedName} from './use_announced_name';

function getTitle(state: GlobalState) {
    const channel = getCurrentChannel(state);
    return {
        channelId: channel?.id,
        name: state.views.channel.displayName || channel?.display_name,
        type: channel?.type ?? 'O',
        teammateId: channel && isDirectChannel(channel) ? channel.teammate_id : undefined,
        isMyself: channel?.teammate_id === getCurrentUserId(state),
        isArchived: channel !== undefined && isArchivedChannel(channel),
        isShared: Boolean(channel?.shared),
        isMuted: isCurrentChannelMuted(state),
        guestNote: getGuestNoticeId(state),
    };
}

/**
 * A button with the current channel's name, icons for its state (archived, shared, muted), a teammate's custom status
 * and a note about guests. Screen readers read out the name when another channel opens. A guest may have no channel.
 */
export function ChannelTitle({onPress}: {onPress: () => void}) {
    const text = useText();
    const title = useSelector(getTitle, sameFields);
    const {channelId, type, teammateId} = title;
    const name = title.isMyself ? text('channel_header.directchannel.you', {displayname: title.name}) : title.name;
    useAnnouncedName(name, channelId ?? '');
    return name ? (
        <button type="button" className={styles.title} data-testid="channel.nav_bar.title" onClick={onPress}>
            <span className={styles.name}>
                {title.isArchived && <OrvicIcon name="archive-outline" />}
                <span className="line">{name}</span>
                <ChannelStates isArchived={title.isArchived} isMuted={title.isMuted} />
                {title.isShared && <ChannelIcon type={type} shared size={18} />}
                <OrvicIcon name="chevron-down" />
                {teammateId && <CustomStatusEmoji userID={teammateId} />}
                {title.isMuted && <OrvicIcon name="bell-off-outline" className={styles.muted} />}
            </span>
            {title.guestNote && <small className="line">{text(title.guestNote)}</small>}
        </button>
    ) : null;
}
