/*
 * Draws the top block of a channel's details from the channel passed in and from store selectors
 * for what that object lacks: the creator's profile, the guest notice and the teammate's custom
 * status. In a direct channel the teammate's id is worked out first and then feeds both the icon
 * and the status line. Purpose and header appear when they have text, and the list around them
 * when at least one does. The creator's profile is requested in the background, and the selector
 * picks it up once it reaches the store.
 */
import {missingProfiles} from '@/actions/users/profiles';
import {ChannelIcon} from '@/components/channels/channel_icon';
import {ChannelStates} from '@/components/channels/channel_states';
import {EmojiView} from '@/components/emoji_view';
import {Markdown} from '@/components/markdown/markdown';
import {DateText} from '@/components/text/date_text';
import {IntlText} from '@/components/text/intl_text';
import {CustomStatusExpiry} from '@/components/users/custom_status_expiry';
import {useCustomStatus} from '@/hooks/use_custom_status';
import {useBackgroundLoad} from '@/hooks/use_load';
import {usePress} from '@/hooks/use_press';
import {useText} from '@/i18n/use_text';
import {getUserIdFromChannelName, isArchivedChannel, isDirectChannel} from '@/model/channels/channels';
import type {ChannelView} from '@/model/channels/types';
import {displayUsername} from '@/model/users/users';
import {offerCopy} from '@/navigation/open/copy_menu';
import {useSelector} from '@/store/react';
import {getGuestNoticeId} from '@/store/selectors/channels/guest_notice';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {isCustomStatusExpirySupported} from '@/store/selectors/users/custom_status';
import {getUser} from '@/store/selectors/users/users';
import styles from './channel_info.module.css';

/** The custom status of the other user in a direct channel. */
function TeammateStatus({userId}: {userId: string}) {
    // The emoji decides whether there is a status line: a status that has text but no emoji
    // renders nothing.
    const status = useCustomStatus(userId);
    // The expiry needs three things at once: this support flag, a duration and an expiry time. If
    // one is missing, the emoji and text still show without it.
    const hasExpiry = useSelector(isCustomStatusExpirySupported);
    return (
        status?.emoji && (
            <p className={styles.status} data-testid="channel_info.header.custom_status">
                <EmojiView emojiName={status.emoji} size={20} testID={`custom_status.emoji.${status.emoji}`} />
                <span className="line">{status.text}</span>
                {hasExpiry && status.duration && status.expires_at && (
                    <CustomStatusExpiry time={status.expires_at} showPrefix className={styles.expiry} />
                )}
            </p>
        )
    );
}

/**
 * The name, purpose, header and creator of a channel, and a teammate's custom status. A long press on the purpose or
 * header offers to copy it.
 */
export function ChannelInfoHeader({channel}: {channel: ChannelView}) {
    const text = useText();
    const {type, display_name, purpose, header, creator_id} = channel;
    const myId = useSelector(getCurrentUserId);
    // The empty string stands for "no teammate". It is falsy, so TeammateStatus isn't mounted for
    // other channels and its hooks don't run without a user.
    const teammateId = isDirectChannel(channel) ? getUserIdFromChannelName(myId, channel.name) : '';
    const guestNote = useSelector(getGuestNoticeId);
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    // The selector hook runs as an argument on each render, so the order of hooks stays fixed.
    // Until the profile is in the store, displayUsername has to cope with a missing user.
    const creator = displayUsername(
        useSelector(state => getUser(state, creator_id)),
        nameDisplay,
    );
    // A channel can lack a creator id, and then there is nothing to load. The condition sits
    // inside the argument because the hook itself must be called on each render.
    useBackgroundLoad(creator_id ? missingProfiles([creator_id]) : undefined);
    // Both press hooks run even if the texts are empty, as hooks can't be conditional. Their
    // handlers are spread on elements that exist only for a non-empty text, so an empty one is
    // never offered for copying.
    const copyPurpose = usePress({onLongPress: () => offerCopy(text, 'mobile.channel_info.copy_purpose', purpose)});
    // Copies the header as it is stored, with its Markdown source, and not the formatted text on
    // the screen.
    const copyHeader = usePress({onLongPress: () => offerCopy(text, 'mobile.channel_info.copy_header', header)});
    // The member count for the icon comes from the commas in the display name: "ann, bob, eve"
    // splits into 3 parts, and a name without a comma gives 1.
    return (
        <header className={`group ${styles.about}`}>
            <h2>
                <ChannelIcon
                    type={type}
                    isArchived={isArchivedChannel(channel)}
                    shared={Boolean(channel.shared)}
                    membersCount={display_name.split(',').length}
                    userId={teammateId}
                    testID="channel_info.header.channel_icon"
                />
                <span data-testid="channel_info.header.display_name">{display_name}</span>
                <ChannelStates isPrivate={type === 'P'} isArchived={isArchivedChannel(channel)} />
            </h2>
            {teammateId && <TeammateStatus userId={teammateId} />}
            {guestNote && <IntlText as="p" id={guestNote} />}
            {(purpose || header) && (
                <dl className="facts">
                    {purpose && (
                        <div {...copyPurpose}>
                            <dt>
                                <IntlText id="channel_info.purpose" />
                            </dt>
                            <dd className={styles.purpose} data-testid="channel_info.header.purpose">
                                {purpose}
                            </dd>
                        </div>
                    )}
                    {header && (
                        <div {...copyHeader}>
                            <dt>
                                <IntlText id="channel_info.header" />
                            </dt>
                            <dd data-testid="channel_info.header.header">
                                <Markdown value={header} disableGallery disableAtChannelMentionHighlight />
                            </dd>
                        </div>
                    )}
                </dl>
            )}
            {channel.group_constrained && (
                <p>
                    <IntlText id="mobile.routes.channelInfo.groupManaged" />
                </p>
            )}
            <p>
                <IntlText id="mobile.routes.channelInfo.createdBy" values={{creator}} />
                <DateText value={channel.create_at} format="LL" />
            </p>
        </header>
    );
}
