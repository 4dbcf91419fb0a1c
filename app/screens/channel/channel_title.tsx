/*
 * Renders the top bar's title from one flat record that a single selector builds out of the store.
 * A name held in the view state takes precedence over the channel's own, and while it is set the
 * details that tell similar conversations apart are withheld. The component turns the record into
 * a label and a line of notes, passes the label on to be announced, and renders nothing as long as
 * there is no name.
 */
import {ChannelIcon} from '@/components/channels/channel_icon';
import {ChannelStates} from '@/components/channels/channel_states';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {CustomStatusEmoji} from '@/components/users/custom_status_emoji';
import {useText} from '@/i18n/use_text';
import {isArchivedChannel, isDirectChannel} from '@/model/channels/channels';
import {useSelector} from '@/store/react';
import {getCurrentChannel, isCurrentChannelMuted} from '@/store/selectors/channels/channels';
import {getGuestNoticeId} from '@/store/selectors/channels/guest_notice';
import {getDistinctMembers, hasNamesake} from '@/store/selectors/channels/namesakes';
import {getCurrentUserId} from '@/store/selectors/current';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {sameFields} from '@/utils/records';
import styles from './channel_title.module.css';
import {useAnnouncedName} from './use_announced_name';

/**
 * Builds a new object on every run, so two results are never identical. It has to be selected with
 * a field comparison such as `sameFields`, or unchanged data would look like a change.
 */
function getTitle(state: GlobalState) {
    const channel = getCurrentChannel(state);
    // Undefined outside direct channels, which also keeps the username and the custom status out
    // of other titles.
    const teammateId = channel && isDirectChannel(channel) ? channel.teammate_id : undefined;
    // The name of a channel that is about to open.
    const {displayName} = state.views.channel;
    // With `displayName` set, `channel` can still be the one being left. Its teammate's username
    // would then stand below the name of the next channel.
    const needsUsername = !displayName && teammateId && hasNamesake(state, teammateId);
    return {
        channelId: channel?.id,
        name: displayName || channel?.display_name,
        type: channel?.type ?? 'O',
        teammateId,
        username: needsUsername ? getUser(state, teammateId)?.username : undefined,
        distinctMembers: channel && !displayName ? getDistinctMembers(state, channel.id) : '',
        isMyself: channel?.teammate_id === getCurrentUserId(state),
        isArchived: channel !== undefined && isArchivedChannel(channel),
        isShared: Boolean(channel?.shared),
        isMuted: isCurrentChannelMuted(state),
        guestNote: getGuestNoticeId(state),
    };
}

/**
 * A button with the current channel's name, icons for its state (archived, shared, muted) and a teammate's custom status.
 * Below are names that distinguish it from similar conversations, and a note about guests. Screen readers read out the
 * channel's name when another one opens. A guest may have no channel.
 */
export function ChannelTitle({onPress}: {onPress: () => void}) {
    const text = useText();
    const title = useSelector(getTitle, sameFields);
    const {channelId, type, teammateId} = title;
    const name = title.isMyself ? text('channel_header.directchannel.you', {displayname: title.name}) : title.name;
    const notes = [
        title.username && `@${title.username}`,
        title.distinctMembers,
        title.guestNote && text(title.guestNote),
    ].filter(Boolean);
    // Has to stay above the conditional return, as hooks must run on every render. The fallback is
    // '' because undefined would make the hook use the name as the id, and announce it without a
    // channel.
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
            {notes.length > 0 && <small className="line">{notes.join(' · ')}</small>}
        </button>
    ) : null;
}
