import {onAppStateChange} from '@platform/app_state';
import {type CSSProperties, useContext, useEffect, useEffectEvent, useState} from 'react';
import {resetUnreadMessageCount} from '@/actions/channels/channel_view';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {announce} from '@/navigation/announcer';
import {ScreenContext} from '@/navigation/screen_context';
import {useDispatch, useSelector} from '@/store/react';
import {getTheme} from '@/store/selectors/settings/theme';
import {getVisibleChannelId} from '@/store/selectors/threads';
import {getDeepLinkUrl} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import {makeStyleSheetFromTheme} from '@/styles/theme';
import {hexToHue} from '@/utils/colors';
import {sameFields} from '@/utils/records';
import {type ButtonState, MoreMessages, type ViewedRow} from './more_messages';
import styles from './more_messages_button.module.css';

/** Adds a listener. Returns a function that removes it. */
type Register<T> = (listener: (event: T) => void) => () => void;

interface Props {
    channelId: string;
    /** The newest first. */
    items: readonly string[];
    newMessageLineIndex: number;
    scrollToLine: (movesFocus?: boolean) => void;
    /** The listener gets the rows in view, the newest first. */
    registerViewableItemsListener: Register<ViewedRow[]>;
    /** The listener gets the index of the oldest row in view when the user stops the scroll to the line. */
    registerScrollEndIndexListener: Register<number>;
    testID?: string;
}

const getChannelView = (state: GlobalState, channelId: string) => ({
    unreadCount: state.views.channel.unreadMessageCount[channelId] ?? 0,
    isLoading: Boolean(state.views.channel.loadingPosts[channelId]),
    isManuallyUnread: Boolean(state.entities.channels.manuallyUnread[channelId]),
    isLive: getVisibleChannelId(state) === channelId && state.websocket.connected,
    hasDeepLink: getDeepLinkUrl(state) !== '',
});

const getStyle = makeStyleSheetFromTheme(
    ({buttonBg}) => ({'--pressed': `hsl(${hexToHue(buttonBg)} 50% 38%)`}) as CSSProperties,
);

/**
 * A button that scrolls to the new messages above the view, and another that hides it. `MoreMessages` decides when it
 * is visible, and screen readers read out its text then.
 */
export function MoreMessagesButton({
    channelId,
    items,
    newMessageLineIndex,
    scrollToLine,
    registerViewableItemsListener,
    registerScrollEndIndexListener,
    testID,
}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    const channel = useSelector(state => getChannelView(state, channelId), sameFields);
    const style = useSelector(state => getStyle(getTheme(state)));
    const [state, render] = useState<ButtonState>();
    const [button] = useState(
        () =>
            new MoreMessages(
                {...channel, channelId, items, newMessageLineIndex},
                {scrollToLine, render, resetUnreadCount: id => dispatch(resetUnreadMessageCount(id))},
            ),
    );
    useEffect(
        () => registerViewableItemsListener(rows => button.setRowsInView(rows)),
        [button, registerViewableItemsListener],
    );
    useEffect(
        () => registerScrollEndIndexListener(index => button.handleScrollStopped(index)),
        [button, registerScrollEndIndexListener],
    );

    useEffect(
        () => button.update({...channel, channelId, items, newMessageLineIndex}),
        [button, channel, channelId, items, newMessageLineIndex],
    );
    useEffect(() => () => button.stopTimer(), [button]);
    useEffect(
        () =>
            AppEventEmitter.on('INDICATOR_BAR_VISIBLE', isBarVisible => {
                button.hasIndicatorBar = isBarVisible;
            }),
        [button],
    );
    // Runs before the store is saved, because the system may end a hidden app.
    useEffect(() => onAppStateChange(state => state === 'background' && button.pause(), {first: true}), [button]);

    const isOffered = useContext(ScreenContext).isVisible && Boolean(state?.isVisible);
    const announceText = useEffectEvent(() => announce(text('mobile.more_messages_button.text', {...state})));
    useEffect(() => {
        if (isOffered) {
            announceText();
        }
    }, [isOffered]);

    if (!state?.count) {
        return null;
    }
    const {isVisible, count, isInitialMessage} = state;
    return (
        <div
            className={concatStyles('pill', styles.button, !isVisible && styles.hidden)}
            style={style}
            inert={!isVisible}
            data-testid={testID}
        >
            <button type="button" onClick={() => button.press()}>
                {channel.isLoading ? <LoadingSpinner size="small" /> : <OrvicIcon name="arrow-up" />}
                <IntlText id="mobile.more_messages_button.text" values={{count, isInitialMessage}} />
            </button>
            <button
                type="button"
                aria-label={text('mobile.share_extension.error_close')}
                onClick={() => button.cancel()}
            >
                <OrvicIcon name="close" />
            </button>
        </div>
    );
}
