import {type CSSProperties, useContext, useEffect, useEffectEvent, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import {announce} from '@/navigation/announcer';
import {ScreenContext} from '@/navigation/screen_context';
import {useSelector} from '@/store/react';
import {getNewMessages} from '@/store/selectors/channels/unread_counts';
import {getTheme} from '@/store/selectors/settings/theme';
import {getDeepLinkUrl} from '@/store/selectors/views';
import {concatStyles} from '@/styles/class_names';
import {makeStyleSheetFromTheme} from '@/styles/theme';
import {hexToHue} from '@/utils/colors';
import styles from './more_messages_button.module.css';

interface Props {
    channelId: string;
    /** Whether the line above the new messages is above the view, and was not seen yet. */
    isLineAbove: boolean;
    /** If the user stops the scroll, calls `onStopped` with the number of messages below the upper edge of the view. */
    scrollToLine: (onStopped: (passed: number) => void) => void;
    onClose: () => void;
    testID?: string;
}

const getStyle = makeStyleSheetFromTheme(
    ({buttonBg}) => ({'--pressed': `hsl(${hexToHue(buttonBg)} 50% 38%)`}) as CSSProperties,
);

/**
 * A button that scrolls to the line above the new messages, and another that hides it. It is visible while the line is above
 * the view, until the user has seen it. Screen readers read out its text then.
 */
export function MoreMessagesButton({channelId, isLineAbove, scrollToLine, onClose, testID}: Props) {
    const text = useText();
    const newCount = useSelector(state => getNewMessages(state, channelId).count);
    // Stays while the button slides out of view.
    const [lastCount, setLastCount] = useState(newCount);
    if (newCount && newCount !== lastCount) {
        setLastCount(newCount);
    }
    const [passed, setPassed] = useState(0);
    const isLoading = useSelector(state => Boolean(state.views.channel.loadingPosts[channelId]));
    const hasDeepLink = useSelector(getDeepLinkUrl) !== '';
    const style = useSelector(state => getStyle(getTheme(state)));

    const count = lastCount - passed;
    const isVisible = isLineAbove && !hasDeepLink && newCount > passed;
    const isOffered = useContext(ScreenContext).isVisible && isVisible;
    const values = {count, isInitialMessage: !passed};
    const announceText = useEffectEvent(() => announce(text('mobile.more_messages_button.text', values)));
    useEffect(() => {
        if (isOffered) {
            announceText();
        }
    }, [isOffered]);

    if (!count) {
        return null;
    }
    return (
        <div
            className={concatStyles('pill', styles.button, !isVisible && styles.hidden)}
            style={style}
            inert={!isVisible}
            data-testid={testID}
        >
            <button type="button" onClick={() => scrollToLine(setPassed)}>
                {isLoading ? <LoadingSpinner size="small" /> : <OrvicIcon name="arrow-up" />}
                <IntlText id="mobile.more_messages_button.text" values={values} />
            </button>
            <button type="button" aria-label={text('mobile.share_extension.error_close')} onClick={onClose}>
                <OrvicIcon name="close" />
            </button>
        </div>
    );
}
