/*
 * Renders one sidebar button from a row that `getChannelRow` puts together out of the store. The
 * row supplies the name, the type and the flags, while the parent says whether the channel is
 * unread and what a press does. Icons and styles show the states to the eye, and `ChannelStates`
 * repeats them as hidden text.
 */
import {memo} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Badge} from '@/components/kit/badge';
import {CustomStatusEmoji} from '@/components/users/custom_status_emoji';
import {useText} from '@/i18n/use_text';
import {isDirectChannel} from '@/model/channels/channels';
import {useSelector} from '@/store/react';
import {getChannelRow, type ListedChannel} from '@/store/selectors/sidebar/channel_row';
import {concatStyles} from '@/styles/class_names';
import {sameFields} from '@/utils/records';
import {ChannelIcon} from './channel_icon';
import styles from './channel_item.module.css';
import {ChannelStates} from './channel_states';

interface Props {
    channelId: string;
    /**
     * Passed on to the selector and, after a press, to `onSelectChannel`, so that the parent can
     * open a channel the store does not have.
     */
    channel?: ListedChannel;
    /** Ignored for the open channel, which is shown as unread only if the user marked it so. */
    isUnread?: boolean;
    /** Called after a press. It has to open the channel. */
    onSelectChannel: (channelId: string, channel?: ListedChannel) => void;
}

/**
 * A channel in the sidebar, or nothing if `getChannelRow` hides it. Search results pass a `channel`, because they may
 * not be in the store.
 */
export const ChannelItem = memo(function ChannelItem({channelId, channel, isUnread = false, onSelectChannel}: Props) {
    const text = useText();
    // `sameFields` compares the rows by their fields. A selector that builds a new object would
    // otherwise make the item render after every change in the store.
    const row = useSelector(state => getChannelRow(state, channelId, channel), sameFields);
    if (!row) {
        return null;
    }
    const {displayName, type, teammateId, mentions, isActive, isMuted} = row;
    // An open channel with `isUnread` set still looks read unless `isManuallyUnread` is set as
    // well. `showsUnread` is used below for both the style and the hidden text, so they agree.
    const showsUnread = isActive ? row.isManuallyUnread : isUnread;
    // Stays empty without a username, so that no lone "@" is rendered.
    const username = row.username && `@${row.username}`;
    // The channel with oneself gets a translated label around the name. It is used for the text
    // and its tooltip, while the count below works on the plain `displayName`.
    const name = row.isMyself ? text('channel_header.directchannel.you', {displayname: displayName}) : displayName;
    // The member count comes from the commas in the name: "ada, ben, gil" gives 3. The username
    // appears once at most, under the name if another channel has the same one, else at the end of
    // the row. With mentions, the unread state is left out of the hidden text, as the badge gets
    // their number.
    return (
        <button
            type="button"
            className={concatStyles('row', styles.channel, showsUnread && styles.unread, isMuted && styles.muted)}
            aria-current={isActive ? 'page' : undefined}
            data-testid={`channel_item.${channelId}`}
            onClick={() => onSelectChannel(channelId, channel)}
        >
            <ChannelIcon
                type={type}
                isArchived={row.isArchived}
                hasDraft={row.hasDraft}
                shared={row.isShared}
                membersCount={displayName.split(',').length}
                userId={teammateId}
                testID="channel_item.icon"
            />
            <span className="row-text" title={name}>
                <span className="line">{name}</span>
                {row.distinctMembers && (
                    <small className="line" aria-hidden>
                        {row.distinctMembers}
                    </small>
                )}
                {row.hasNamesake && (
                    <small className="line" title={username}>
                        {username}
                    </small>
                )}
            </span>
            {username && !row.hasNamesake && (
                <span className="row-value line" title={username}>
                    {username}
                </span>
            )}
            <ChannelStates
                isPrivate={type === 'P'}
                isArchived={row.isArchived}
                hasDraft={row.hasDraft}
                isMuted={isMuted}
                isUnread={showsUnread && mentions === 0}
                hasCall={row.hasCall}
            />
            {isDirectChannel({type}) && <CustomStatusEmoji userID={teammateId} />}
            <Badge count={mentions} />
            {row.hasCall && <OrvicIcon name="phone-in-talk" className="icon-small" />}
        </button>
    );
});
