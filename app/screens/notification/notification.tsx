/*
 * Shows an incoming message as a banner with an icon, the channel name and the text. The timer and
 * the swipe both end in `isLeaving`, which starts the exit through `useExitAnimation`, and
 * `remove` is handed to that hook to dismiss the overlay. A press calls `remove` directly and
 * doesn't wait for the exit.
 */
import {useEffect, useRef, useState} from 'react';
import {AppLogo} from '@/components/icons/app_logo';
import {WebhookPicture} from '@/components/post/post_profile_picture';
import {ProfilePicture} from '@/components/users/profile_picture';
import {isDragCompleted, useDrag} from '@/hooks/use_drag';
import type {NotificationPayload} from '@/model/notifications';
import {dismissOverlay} from '@/navigation/helpers';
import {setDragOffset, useExitAnimation} from '@/navigation/host/animations';
import {followNotification} from '@/navigation/open/follow_notification';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector, useStore} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {getUser} from '@/store/selectors/users/users';
import {concatStyles} from '@/styles/class_names';
import styles from './notification.module.css';

const VISIBLE_MS = 5000;

function NotificationIcon({payload}: {payload: NotificationPayload}) {
    // The flags in the payload are strings, so they are compared with 'true'. A plain truth test
    // would accept 'false' as well.
    const {sender_id = '', from_webhook, use_user_icon, override_icon_url} = payload;
    const canOverride = useSelector(state => getConfig(state).EnablePostIconOverride === 'true');
    // A sender who isn't in the store gets the app logo, as there is no user to take a picture
    // from.
    const isKnown = useSelector(state => getUser(state, sender_id) !== undefined);
    if (from_webhook === 'true' && use_user_icon === 'true' && canOverride) {
        return <WebhookPicture post={{props: {override_icon_url}}} />;
    }
    return isKnown ? <ProfilePicture userId={sender_id} size={32} /> : <AppLogo width={32} height={32} />;
}

/**
 * A banner for a message in another channel or thread, which a press opens. Disappears after some seconds, or when it
 * is swiped up.
 */
export function Notification({notification}: ScreenProps['Notification']) {
    const {dispatch} = useStore();
    const {payload = {}} = notification;
    const componentId = useComponentId();
    const frame = useRef<HTMLDivElement>(null);
    const [isLeaving, setLeaving] = useState(false);
    const remove = () => dismissOverlay(componentId);
    useExitAnimation(frame, isLeaving, remove);
    useEffect(() => {
        // Runs once per banner. The cleanup stops the timer if a press removes the banner before
        // the five seconds are over.
        const timer = setTimeout(() => setLeaving(true), VISIBLE_MS);
        return () => clearTimeout(timer);
    }, []);

    const drag = useDrag({
        axis: 'y',
        // Up is the negative direction on this axis, so a downward movement never begins a drag.
        canBegin: (_start, direction) => direction === -1,
        // The banner follows the finger upwards only: a distance of -30 moves it by -30, while 12
        // becomes 0.
        onMove: distance => setDragOffset(frame.current, Math.min(0, distance), 'y'),
        // `isDragCompleted` gets the signs turned round, so that an upward swipe counts as
        // progress: a distance of -40 is passed as 40.
        onEnd: (distance, speed) => {
            setDragOffset(frame.current);
            // Once the time is up, a drag can't keep the notification.
            setLeaving(leaving => leaving || isDragCompleted(-distance, -speed, frame.current?.clientHeight ?? 0));
        },
    });
    const press = () => {
        remove();
        // A local notification has nothing to follow, so a press only closes it.
        if (!payload.userInfo?.local) {
            dispatch(followNotification(payload));
        }
    };
    return (
        <div
            ref={frame}
            role="alert"
            className={concatStyles('on-raised', styles.notification, isLeaving && styles.leaving)}
            data-testid="notification"
            {...drag}
        >
            <button type="button" className="row" onClick={press}>
                <NotificationIcon payload={payload} />
                <span className="row-text">
                    <strong className="line">{payload.channel_name}</strong>
                    <small className="line">{payload.body || payload.message}</small>
                </span>
            </button>
        </div>
    );
}
