/*
 * Draws a user's status as a coloured glyph with a translated label for screen readers. The status
 * comes from the props or else from the store, and a table turns it into glyph, label and colour.
 */
import {useSelector} from 'react-redux';
import {useTheme} from '@/hooks/use_theme';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {General} from '@/model/general';
import type {Theme} from '@/model/themes/types';
import {getStatusForUserId} from '@/store/selectors/users';
import type {GlobalState} from '@/store/state';
import {createStyleSheet} from '@/styles/style_sheet';
import type {GlyphName} from './icon_glyphs';
import {OrvicIcon} from './orvic_icon';

/**
 * The colour is a function of the theme, so the looks can be constants outside the component and
 * still follow a change of theme.
 */
interface Look {
    glyph: GlyphName;
    label: MessageId;
    color: (theme: Theme) => string;
}

/**
 * Also the look for a status that the table doesn't know. Its grey is the same in all themes.
 */
const OFFLINE: Look = {glyph: 'circle-outline', label: 'mobile.set_status.offline', color: () => '#8d93a5'};

/**
 * `Partial` makes a lookup possibly undefined, so the compiler demands a fallback where the table
 * is read.
 */
const looks: Partial<Record<string, Look>> = {
    [General.AWAY]: {glyph: 'clock', label: 'mobile.set_status.away', color: theme => theme.awayIndicator},
    [General.DND]: {glyph: 'minus-circle', label: 'mobile.set_status.dnd', color: theme => theme.dndIndicator},
    [General.ONLINE]: {glyph: 'check-circle', label: 'mobile.set_status.online', color: theme => theme.onlineIndicator},
};

const styles = createStyleSheet({icon: {display: 'inline-flex', flex: 'none'}});

interface Props {
    /** The stored status of `userId` when left out. */
    status?: string | null;
    /**
     * Ignored when a non-empty `status` is given.
     */
    userId?: string;
    size?: number;
}

export function UserStatusIcon({status: given, userId = '', size = 6}: Props) {
    const theme = useTheme();
    const text = useText();
    // `||` instead of `??` lets an empty string fall through like null: first to the stored
    // status, then to offline.
    const status = useSelector((state: GlobalState) => given || getStatusForUserId(state, userId) || General.OFFLINE);
    // An unknown status looks offline and is announced so, but the test id below still contains
    // the original value.
    const {glyph, label, color} = looks[status] ?? OFFLINE;
    return (
        <span role="img" aria-label={text(label)} className={styles.icon} data-testid={`user_status.icon.${status}`}>
            <OrvicIcon name={glyph} size={size} color={color(theme)} />
        </span>
    );
}
