/*
 * Stacks a header, the content and a footer in a themed column, and pads them by the `--inset-*`
 * CSS variables. Whichever part pads for an inset sets that variable to zero for the elements
 * inside it, so a layout nested in another doesn't add the same space twice. An inset that is
 * excluded here stays in force for the children, which can then handle it themselves.
 */
import type {ReactNode} from 'react';
import {useTheme} from '@/hooks/use_theme';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {getKeyboardAppearanceFromTheme} from '@/styles/theme_colors';

interface Props {
    children: ReactNode;
    /**
     * Without it, the header is still drawn, as an empty strip as high as the top inset. Only
     * `excludeHeader` removes it.
     */
    headerComponent?: ReactNode;
    footerComponent?: ReactNode;
    excludeHeader?: boolean;
    /**
     * Drops the padding at the bottom, not the footer: `footerComponent` is shown all the same.
     */
    excludeFooter?: boolean;
    /**
     * This and `excludeRight` concern the content alone. The header keeps its side padding, and
     * the footer gets none from this layout.
     */
    excludeLeft?: boolean;
    excludeRight?: boolean;
    className?: string;
    headerClassName?: string;
    footerClassName?: string;
    testID?: string;
}

/**
 * The variables are reset on the children (`& > *`), since the element itself still needs the
 * value for its own padding. The header also resets the top inset for the siblings after it (`& ~
 * *`). With an `--inset-top` of 24px, the header is padded by 24px, and a second layout in the
 * content reads 0px.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    frame: {
        display: 'flex',
        flex: 1,
        flexDirection: 'column',
        minHeight: 0,
        background: theme.centerChannelBg,
        color: theme.centerChannelColor,
        colorScheme: getKeyboardAppearanceFromTheme(theme),
    },
    header: {
        zIndex: 1,
        padding: 'var(--inset-top) var(--inset-right) 0 var(--inset-left)',
        background: theme.sidebarHeaderBg,
        color: theme.sidebarHeaderTextColor,
        '& > *': {'--inset-top': '0px', '--inset-right': '0px', '--inset-left': '0px'},
        '& ~ *': {'--inset-top': '0px'},
    },
    content: {position: 'relative', display: 'flex', flex: 1, flexDirection: 'column', minHeight: 0},
    left: {paddingLeft: 'var(--inset-left)', '& > *': {'--inset-left': '0px'}},
    right: {paddingRight: 'var(--inset-right)', '& > *': {'--inset-right': '0px'}},
    footer: {background: theme.centerChannelBg},
    bottom: {paddingBottom: 'var(--inset-bottom)', '& > *': {'--inset-bottom': '0px'}},
}));

/** Fills a screen and keeps what it holds clear of the device's notch, rounded corners and system bars. */
export function SafeAreaLayout(props: Props) {
    const {children, headerComponent, footerComponent, testID} = props;
    const styles = getStyles(useTheme());
    return (
        <div
            className={concatStyles(styles.frame, !props.excludeFooter && styles.bottom, props.className)}
            data-testid={testID}
        >
            {!props.excludeHeader && (
                <div className={concatStyles(styles.header, props.headerClassName)}>{headerComponent}</div>
            )}
            <div
                className={concatStyles(
                    styles.content,
                    !props.excludeLeft && styles.left,
                    !props.excludeRight && styles.right,
                )}
            >
                {children}
            </div>
            {footerComponent && (
                <div className={concatStyles(styles.footer, props.footerClassName)}>{footerComponent}</div>
            )}
        </div>
    );
}
