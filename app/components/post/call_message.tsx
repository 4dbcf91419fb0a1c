import {OrvicIcon} from '@/components/icons/orvic_icon';
import {RelativeTimeText} from '@/components/text/relative_time_text';
import {formatDuration} from '@/i18n/format_duration';
import {useLocale} from '@/i18n/locale_provider';
import type {PostRecord} from '@/model/posts/types';
import {useSelector} from '@/store/react';
import {getDisplayName} from '@/store/selectors/users/users';
import {concatStyles} from '@/styles/class_names';
import styles from './call_message.module.css';
import {PostTime} from './post_time';

interface Props {
    post: PostRecord;
    /** Without it, there is no way into the call. */
    onJoin?: (channelId: string) => void;
}

/** Tells of a voice call in the channel, and leads into it while it lasts. */
export function CallMessage({post, onJoin}: Props) {
    const locale = useLocale();
    const starter = useSelector(state => getDisplayName(state, post.user_id));
    const isInCall = useSelector(state => state.entities.calls.joined === post.channel_id);
    const [start, end] = [Number(post.props.start_at), Number(post.props.end_at)];
    return (
        <div className={concatStyles('card', styles.call)}>
            <OrvicIcon name={end ? 'phone-hangup' : 'phone-in-talk'} className={end ? undefined : styles.running} />
            <p>
                <strong>{end ? 'Call ended' : `${starter} started a call`}</strong>
                <small>
                    {end ? (
                        <>
                            Ended at <PostTime value={end} /> • Lasted {formatDuration(end - start, locale)}
                        </>
                    ) : (
                        <RelativeTimeText value={start} updateIntervalInSeconds={1} />
                    )}
                </small>
            </p>
            {!end && onJoin && (
                <button
                    type="button"
                    className={concatStyles('chip', styles.join)}
                    onClick={() => !isInCall && onJoin(post.channel_id)}
                >
                    <OrvicIcon name="phone-outline" className="icon-small" />
                    {isInCall ? 'Current call' : 'Join call'}
                </button>
            )}
        </div>
    );
}
