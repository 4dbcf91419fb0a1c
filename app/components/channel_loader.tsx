/*
 * Shows pulsing outlines of messages while a channel loads, and can retry the load at a fixed
 * interval. Whether it is visible comes from the prop or else from the store. Passing `retryLoad`
 * does two things: it starts the timer, and it adds a bar that slides in shortly after the first
 * retry.
 */
import {useEffect, useEffectEvent} from 'react';
import {useSelector} from 'react-redux';
import {useTheme} from '@/hooks/use_theme';
import {useText} from '@/i18n/use_text';
import {INDICATOR_BAR_HEIGHT} from '@/model/views';
import type {GlobalState} from '@/store/state';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';
import {IntlText} from './intl_text';
import {LoadingSpinner} from './loading_spinner';

interface Props {
    /** Whether the channel in view is loading, when left out. */
    channelIsLoading?: boolean;
    /** Called again and again while the loader is there. */
    retryLoad?: () => void;
    className?: string;
}

/**
 * In milliseconds. The delay of the bar's animation is derived from it, so the two stay in step
 * when it changes.
 */
const RETRY_INTERVAL = 10_000;

/** The outline of one message: a picture and three lines. */
const ROW = `<svg xmlns="http://www.w3.org/2000/svg">
    <circle cx="16" cy="32" r="16"/>
    <rect x="44" y="18" width="84%" height="12" rx="6"/>
    <rect x="44" y="42" width="68%" height="12" rx="6"/>
    <rect x="44" y="66" width="51%" height="12" rx="6"/>
</svg>`;

/**
 * The rows are one coloured box seen through a mask that repeats the outline every 100 pixels. Its
 * height is rounded to a multiple of 100, so a loader of 340 pixels gets three whole rows. The bar
 * is in the page from the start, but `backwards` holds it at the first frame of its animation for
 * 10,500 ms, half a second after the first retry.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    loader: {
        position: 'relative',
        flex: 1,
        minHeight: 200,
        overflow: 'hidden',
        background: theme.centerChannelBg,
    },
    rows: {
        position: 'absolute',
        inset: '0 20px auto 12px',
        height: 'round(100%, 100px)',
        background: changeOpacity(theme.centerChannelColor, 0.16),
        mask: `url("data:image/svg+xml,${encodeURIComponent(ROW)}") 0 0 / 100% 100px repeat-y`,
        animation: 'fade 800ms ease-in-out infinite alternate',
    },
    bar: {
        position: 'absolute',
        inset: '0 0 auto',
        display: 'flex',
        alignItems: 'center',
        gap: 12,
        height: INDICATOR_BAR_HEIGHT,
        padding: '0 calc(12px + var(--inset-right)) 0 calc(12px + var(--inset-left))',
        background: '#3d3c40',
        color: '#ffffff',
        fontSize: 14,
        fontWeight: 600,
        animation: `drop 300ms ${RETRY_INTERVAL + 500}ms backwards`,
    },
}));

/** Stands where messages will be, while they load. */
export function ChannelLoader({channelIsLoading, retryLoad, className}: Props) {
    const styles = getStyles(useTheme());
    const text = useText();
    // An explicit false hides the loader even while the store says that a channel is loading,
    // because `??` falls back for undefined or null and not for false.
    const isLoading = useSelector((state: GlobalState) => channelIsLoading ?? state.views.channel.loading);
    const retries = retryLoad !== undefined;
    // Calls the latest `retryLoad`. Parents may pass a new function on each render, and as a
    // dependency of the effect it would restart the interval before it could fire.
    const retry = useEffectEvent(() => retryLoad?.());
    // Depends on whether there is a callback, not on which one. Without one no timer is set, and
    // clearing undefined does nothing.
    useEffect(() => {
        const timer = retries ? setInterval(() => retry(), RETRY_INTERVAL) : undefined;
        return () => clearInterval(timer);
    }, [retries]);

    return isLoading ? (
        <div role="status" className={concatStyles(styles.loader, className)}>
            <div role="progressbar" aria-label={text('mobile.loading')} className={styles.rows} />
            {retries && (
                <div className={styles.bar}>
                    <span>
                        <LoadingSpinner size="small" />
                    </span>
                    <IntlText id="mobile.channel_loader.still_loading" />
                </div>
            )}
        </div>
    ) : null;
}
