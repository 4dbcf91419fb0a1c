/*
 * Draws the icon of a channel in one of three forms: a glyph, a member count or the other user's
 * picture. `glyphOf` decides first, and the other two are tried when it returns nothing, so a
 * group or direct channel that is archived, shared or has a draft shows the glyph instead. The
 * surrounding span sets the colour, which the member count takes over through `currentColor`.
 */
import {useTheme} from '@/hooks/use_theme';
import type {ChannelType} from '@/model/channels/types';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';
import type {GlyphName} from './icon_glyphs';
import {OrvicIcon} from './orvic_icon';
import {ProfilePicture} from './profile_picture';

interface Props {
    type: ChannelType;
    isActive?: boolean;
    isUnread?: boolean;
    /** It stands on the background of messages, not on the sidebar's. */
    isInfo?: boolean;
    isArchived?: boolean;
    hasDraft?: boolean;
    /** Shared with a connected server. */
    shared?: boolean;
    membersCount?: number;
    /** The other user of a direct channel. */
    userId?: string;
    size?: number;
    className?: string;
    statusClassName?: string;
    testID?: string;
}

const getStyles = makeStyleSheetFromTheme(theme => ({
    icon: {display: 'inline-flex', flex: 'none', color: changeOpacity(theme.sidebarText, 0.64)},
    unread: {color: theme.sidebarUnreadText},
    active: {color: theme.sidebarTextActiveColor},
    info: {color: theme.centerChannelColor},
    statusOnSidebar: {borderColor: theme.sidebarBg, background: theme.sidebarBg},
}));

/** The glyph of a channel that has one, and its test id. */
function glyphOf({type, isArchived, hasDraft, shared, testID = ''}: Props): [glyph: GlyphName, testID: string] | [] {
    // The order of these checks is the priority: an archived channel with a draft shows the
    // archive glyph, and a shared one with a draft shows the pencil.
    if (isArchived) {
        return ['archive-outline', `${testID}.archive`];
    }
    if (hasDraft) {
        return ['pencil-outline', `${testID}.draft`];
    }
    if (shared) {
        // These test ids are fixed and leave out the `testID` prefix, unlike the others here.
        return type === 'P'
            ? ['circle-multiple-outline-lock', 'channel_icon.shared_private']
            : ['circle-multiple-outline', 'channel_icon.shared_open'];
    }
    if (type === 'O') {
        return ['globe', `${testID}.public`];
    }
    // The empty tuple leaves both the glyph and its test id undefined for the caller, which then
    // falls back to a count or a picture.
    return type === 'P' ? ['lock-outline', `${testID}.private`] : [];
}

export function ChannelIcon(props: Props) {
    const {type, isActive, isUnread, isInfo, membersCount = 0, userId, size = 12} = props;
    const {className, statusClassName, testID = ''} = props;
    const styles = getStyles(useTheme());
    // Takes all the props, since the glyph depends on several that are not unpacked above.
    const [glyph, glyphTestID] = glyphOf(props);
    return (
        <span
            className={concatStyles(
                styles.icon,
                isUnread && styles.unread,
                isActive && styles.active,
                isInfo && styles.info,
                className,
            )}
        >
            {glyph && <OrvicIcon name={glyph} size={size} testID={glyphTestID} />}
            {!glyph && type === 'G' && (
                <MembersCount count={membersCount} size={size} testID={`${testID}.gm_member_count`} />
            )}
            {!glyph && type === 'D' && userId && (
                <ProfilePicture
                    userId={userId}
                    size={size}
                    statusSize={12}
                    statusClassName={concatStyles(!isInfo && styles.statusOnSidebar, statusClassName)}
                    testID={testID}
                />
            )}
        </span>
    );
}

/**
 * Drawn in a box of 24 units that is scaled to `size`, so the number keeps its proportions: at
 * size 12, the font size of 12 units comes out as 6 pixels. The `dy` moves the baseline down by
 * 0.36 of the font size, about 4.3 units, to centre the digits vertically.
 */
const MembersCount = ({count, size, testID}: {count: number; size: number; testID: string}) => (
    <svg viewBox="0 0 24 24" width={size} height={size} fill="currentColor" aria-hidden data-testid={testID}>
        <rect x={2} y={2} width={20} height={20} rx={4} opacity={0.24} />
        <text x={12} y={12} dy="0.36em" textAnchor="middle" fontSize={12} fontWeight={600}>
            {count}
        </text>
    </svg>
);
