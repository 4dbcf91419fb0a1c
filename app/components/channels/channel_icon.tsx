import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {ProfilePicture} from '@/components/users/profile_picture';
import type {ChannelType} from '@/model/channels/types';
import styles from './channel_icon.module.css';

interface Props {
    type: ChannelType;
    isArchived?: boolean;
    hasDraft?: boolean;
    /** Shared with a connected server. */
    shared?: boolean;
    membersCount?: number;
    /** The other user of a direct channel, which has no icon without it. */
    userId?: string;
    size?: number;
    /** The prefix of the test id. Icons of shared channels have ids of their own. */
    testID?: string;
}

/** Returns the glyph and its test id. Empty for direct and group channels without a special state. */
function getGlyph({type, isArchived, hasDraft, shared, testID = ''}: Props): [glyph: GlyphName, testID: string] | [] {
    if (isArchived) {
        return ['archive-outline', `${testID}.archive`];
    }
    if (hasDraft) {
        return ['pencil-outline', `${testID}.draft`];
    }
    if (shared) {
        return type === 'P'
            ? ['circle-multiple-outline-lock', 'channel_icon.shared_private']
            : ['circle-multiple-outline', 'channel_icon.shared_open'];
    }
    if (type === 'O') {
        return ['globe', `${testID}.public`];
    }
    return type === 'P' ? ['lock-outline', `${testID}.private`] : [];
}

/**
 * The icon of a channel: a glyph, the number of members of a group channel, or the picture of the other user. Channels
 * that are archived, shared or have a draft always have a glyph.
 */
export function ChannelIcon(props: Props) {
    const {type, membersCount = 0, userId, size, testID = ''} = props;
    const [glyph, glyphTestID] = getGlyph(props);
    if (glyph) {
        return <OrvicIcon name={glyph} size={size} testID={glyphTestID} />;
    }
    if (type === 'G') {
        return (
            <span
                className={`icon ${styles.members}`}
                style={{width: size, height: size}}
                // The channel's name lists the members.
                aria-hidden
                data-testid={`${testID}.gm_member_count`}
            >
                {membersCount}
            </span>
        );
    }
    return type === 'D' && userId && <ProfilePicture userId={userId} size={size ?? 24} testID={testID} />;
}
