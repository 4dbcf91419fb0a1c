/*
 * Renders a translated text as a small label in the theme's colours, or nothing when it is
 * switched off.
 */
import {useTheme} from '@/hooks/use_theme';
import type {MessageId} from '@/i18n/messages';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';
import {IntlText} from './intl_text';

export interface TagProps {
    /**
     * Lets a parent keep the tag in its markup and switch it by a condition. Left out, it counts
     * as true.
     */
    show?: boolean;
    /** It stands in a header bar. */
    inTitle?: boolean;
    className?: string;
    testID?: string;
}

/**
 * `inTitle` holds just the two colours that differ in a header bar. Size, padding and shape come
 * from `tag`, which is applied in both cases.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    tag: {
        flex: 'none',
        padding: '0 4px',
        borderRadius: 4,
        background: changeOpacity(theme.centerChannelColor, 0.12),
        color: theme.centerChannelColor,
        fontSize: 10,
        fontWeight: 600,
        lineHeight: 16,
    },
    inTitle: {
        background: changeOpacity(theme.sidebarHeaderTextColor, 0.16),
        color: theme.sidebarHeaderTextColor,
    },
}));

/** A small label beside a name. */
export function Tag({id, show = true, inTitle = false, className, testID}: TagProps & {id: MessageId}) {
    // The hook runs even for a hidden tag, so the order of hooks stays the same when `show`
    // changes.
    const styles = getStyles(useTheme());
    return show ? (
        <IntlText id={id} className={concatStyles(styles.tag, inTitle && styles.inTitle, className)} testID={testID} />
    ) : null;
}
