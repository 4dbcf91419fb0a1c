import {useState} from 'react';
import {FeedbackTouchable} from '@/components/feedback_touchable';
import type {GlyphName} from '@/components/icon_glyphs';
import {OrvicIcon} from '@/components/orvic_icon';
import {useTheme} from '@/hooks/use_theme';
import {isValidUrl} from '@/model/links';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';
import {preventDoubleTap} from '@/utils/prevent_double_tap';
import {OPTION_HEIGHT} from './snap_points';

interface Props {
    /** A glyph or a picture; a picture without an address leaves a narrow gap. */
    icon: GlyphName | {uri?: string};
    text: string;
    destructive?: boolean;
    onPress?: () => void;
    testID?: string;
}

const getStyles = makeStyleSheetFromTheme(theme => ({
    row: {
        display: 'flex',
        alignItems: 'center',
        width: '100%',
        height: OPTION_HEIGHT,
        paddingRight: 5,
        color: theme.centerChannelColor,
    },
    destructive: {color: '#D0021B'},
    icon: {
        display: 'flex',
        flex: 'none',
        alignItems: 'center',
        justifyContent: 'center',
        width: 60,
        height: OPTION_HEIGHT,
    },
    faded: {color: changeOpacity(theme.centerChannelColor, 0.64)},
    gap: {flex: 'none', width: 18},
    picture: {width: 24, height: 24},
    text: {fontSize: 16, lineHeight: 19, letterSpacing: -0.45, opacity: 0.9},
    divider: {
        height: 1,
        margin: '0 17px',
        border: `solid ${changeOpacity(theme.centerChannelColor, 0.2)}`,
        borderWidth: '0.5px 0 0',
    },
}));

/** One option of a menu in a sheet. */
export function SlideUpPanelItem({icon, text, destructive = false, onPress, testID}: Props) {
    const styles = getStyles(useTheme());
    const [guard] = useState(() => preventDoubleTap((press?: () => void) => press?.(), 500));
    const uri = typeof icon === 'string' ? undefined : icon.uri;
    return (
        <>
            <FeedbackTouchable
                type="native"
                className={concatStyles(styles.row, destructive && styles.destructive)}
                testID={testID}
                onPress={() => guard(onPress)}
            >
                {typeof icon !== 'string' && !uri ? (
                    <span className={styles.gap} />
                ) : (
                    <span className={concatStyles(styles.icon, !destructive && styles.faded)}>
                        {typeof icon === 'string' && <OrvicIcon name={icon} />}
                        {uri && isValidUrl(uri) && <img className={styles.picture} src={uri} alt="" />}
                    </span>
                )}
                <span className={styles.text}>{text}</span>
            </FeedbackTouchable>
            <div className={styles.divider} />
        </>
    );
}
