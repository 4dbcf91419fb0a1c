/*
 * Shows a call as running or ended, judged only by the two times in the props of the post. A
 * running call has a time that counts on from its start and may have a button to join. An ended
 * call shows when it ended and how long it took. The button reads from the store which call the
 * user has joined, so it changes without a change to the post.
 */
import {leaveAndJoinWithAlert} from '@/calls/switch_call';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Chip} from '@/components/kit/buttons/button';
import {IntlText} from '@/components/text/intl_text';
import {RelativeTimeText} from '@/components/text/relative_time_text';
import {useBusy} from '@/hooks/use_busy';
import {formatDuration} from '@/i18n/format_duration';
import {useLocale} from '@/i18n/locale_provider';
import type {PostRecord} from '@/model/posts/types';
import {useDispatch, useSelector} from '@/store/react';
import {getJoinedChannelId, isCallsFeatureEnabled} from '@/store/selectors/calls';
import {getDisplayName} from '@/store/selectors/users/users';
import {concatStyles} from '@/styles/class_names';
import styles from './call_message.module.css';
import {PostTime} from './post_time';

function JoinButton({channelId}: {channelId: string}) {
    const dispatch = useDispatch();
    const {run} = useBusy();
    // The button is disabled only for the call in this channel. A user who is in the call of
    // another channel can still press it, and the dispatched action then handles the switch.
    const isInCall = useSelector(getJoinedChannelId) === channelId;
    return (
        <Chip
            className={styles.join}
            disabled={isInCall}
            onPress={() => run(() => dispatch(leaveAndJoinWithAlert(channelId)))}
        >
            <OrvicIcon name="phone-outline" className="icon-small" />
            <IntlText id={isInCall ? 'mobile.calls.current' : 'mobile.calls.post.join'} />
        </Chip>
    );
}

/**
 * The post that announces a voice call. It has a button to join while the call is running, unless the server no longer
 * supports calls.
 */
export function CallMessage({post}: {post: PostRecord}) {
    const locale = useLocale();
    const canJoin = useSelector(isCallsFeatureEnabled);
    const name = useSelector(state => getDisplayName(state, post.user_id));
    // A missing end_at becomes NaN, which is falsy like 0, so in both cases the call counts as
    // running. With a start of 1000000 and an end of 1065000, formatDuration gets 65000.
    const [start, end] = [Number(post.props.start_at), Number(post.props.end_at)];
    // Each part tests end by itself: the icon, the title, the time and the button. A new state of
    // a call would have to be added to all four.
    return (
        <div className={concatStyles('card', styles.call)}>
            <OrvicIcon name={end ? 'phone-hangup' : 'phone-in-talk'} className={end ? undefined : styles.running} />
            <p>
                <strong>
                    {end ? (
                        <IntlText id="mobile.calls.post.ended" />
                    ) : (
                        <IntlText id="mobile.calls.post.started" values={{name}} />
                    )}
                </strong>
                <small>
                    {end ? (
                        <IntlText
                            id="mobile.calls.post.ended_at"
                            values={{time: <PostTime value={end} />, duration: formatDuration(end - start, locale)}}
                        />
                    ) : (
                        <RelativeTimeText value={start} updateIntervalInSeconds={1} />
                    )}
                </small>
            </p>
            {!end && canJoin && <JoinButton channelId={post.channel_id} />}
        </div>
    );
}
