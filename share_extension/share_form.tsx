/*
 * Shows the form for a share and switches it between editing, sending and sent. `useShareTarget`
 * supplies the message with its team and channel, `useSending` the state of a send, and `post`
 * connects them by checking the length before it passes the message on. An undefined `progress`
 * means that nothing is being sent; any number, 0 included, swaps the top bar and makes the form
 * inert. Once `sentTo` names a channel, the confirmation takes the place of the whole form.
 */
import {isOnline, onNetworkChange} from '@platform/network';
import {useEffect, useEffectEvent, useSyncExternalStore} from 'react';
import {ProgressBar} from '@/components/files/progress_bar';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {ErrorText} from '@/components/kit/fields/error_text';
import {Banner} from '@/components/kit/states/banner';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {TopBar} from '@/components/kit/top_bar';
import {useText} from '@/i18n/use_text';
import {MAX_MESSAGE_LENGTH_FALLBACK} from '@/model/composer/plan_send';
import {Alert} from '@/navigation/alert';
import {useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getMaxMessageLength} from '@/store/selectors/drafts';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import styles from './share.module.css';
import {ShareAttachmentList} from './share_attachment_list';
import {ShareCloseButton, SharePostButton} from './share_buttons';
import {readDraft} from './share_draft';
import type {ShareState} from './share_errors';
import {ShareChannelButton, ShareTeamButton} from './share_rows';
import {ShareSent} from './share_sent';
import {useSending} from './use_sending';
import {useShareTarget} from './use_share_target';

/** Shares stay short, also where the server accepts longer messages. */
const getMaxShareLength = (state: GlobalState) => Math.min(getMaxMessageLength(state), MAX_MESSAGE_LENGTH_FALLBACK);

/**
 * Counts the trimmed text, as `post` does, so the number shown agrees with the check on sending. `
 * hello ` counts as 5. The length is in UTF-16 units, so an emoji can count as two or more.
 */
function ShareCharacterCounter({text, max}: {text: string; max: number}) {
    const {length} = text.trim();
    // A text of exactly `max` keeps the normal style, and `post` accepts it too.
    return <p className={concatStyles(styles.counter, length > max && styles.tooLong)}>{`${length}/${max}`}</p>;
}

interface SendingProps {
    /** From 0 to 1. */
    progress: number;
    onCancel: () => void;
}

/**
 * While `progress` is 0, the spinner is the sole sign of activity. The container of the progress
 * bar is there from the start, and the bar joins it with the first progress above 0.
 */
function SendingBar({progress, onCancel}: SendingProps) {
    const text = useText();
    // Subscribes to the network state, so the banner comes and goes while the share is being sent.
    const hasNetwork = useSyncExternalStore(onNetworkChange, isOnline);
    return (
        <>
            <TopBar
                title={text('mobile.share_extension.sending')}
                left={<IconButton icon="close" label={text('mobile.post.cancel')} onPress={onCancel} />}
                right={
                    <span className={styles.waiting}>
                        <LoadingSpinner size="small" />
                    </span>
                }
            />
            {!hasNetwork && <Banner>{text('mobile.offlineIndicator.offline')}</Banner>}
            <div className={styles.progress}>{progress > 0 && <ProgressBar progress={progress} />}</div>
        </>
    );
}

/**
 * Lets the user edit the shared text, choose a channel, and send the share. Continues sending after a reload of the
 * page.
 */
export function ShareForm({share}: {share: ShareState}) {
    const text = useText();
    const maxLength = useSelector(getMaxShareLength);
    const currentUserId = useSelector(getCurrentUserId);
    // Choosing a team changes both ids in one call. The channel becomes the team's default, or an
    // empty id if there is none, so the channel of the previous team doesn't stay selected.
    const {value, teamId, channelId, team, channel, change} = useShareTarget(share.value);
    const {send, cancel, progress, error, sentTo} = useSending();
    const {files, totalSize} = share;
    // The trimmed message is what gets checked and sent, while the text field keeps `value` with
    // its spaces.
    const message = value.trim();
    // A share needs a team, a channel and some content: files with more than 0 bytes in total, or
    // a message that isn't blank. `message` stands last on purpose: if both are missing, the
    // result is an empty string, which React shows as nothing, whereas it would print a 0.
    const canPost = !share.error && team && channel && (totalSize || message);
    const placeholder = text('create_post.write', {channelDisplayName: channel?.display_name});

    // A message that is too long doesn't hide the send button. Pressing it explains the limit with
    // both numbers and leaves the draft as it is.
    const post = () => {
        if (message.length > maxLength) {
            const values = {count: message.length, max: maxLength};
            Alert.alert(
                text('mobile.share_extension.too_long_title'),
                text('mobile.share_extension.too_long_message', values),
            );
        } else {
            send({channelId, currentUserId, files, value: message});
        }
    };
    // A stored `senderId` means that a send was started and not yet answered, so a reload in
    // between picks it up here. It must match the current user, or the share would go out in the
    // name of somebody who didn't press "Send".
    const resumeSending = useEffectEvent(() => {
        if (readDraft().senderId === currentUserId && !share.error) {
            post();
        }
    });
    // Runs on mount alone. The effect event reads the current `post` without being a dependency,
    // so later edits of the message don't trigger a send.
    useEffect(() => resumeSending(), []);

    // Has to stay below the hooks, since React needs the same hooks on every render.
    if (sentTo) {
        return <ShareSent channelId={sentTo} />;
    }
    // `inert` keeps the message and its target from being edited during a send. The cancel button
    // is in the bar outside `main`, so it still works.
    return (
        <>
            {progress === undefined ? (
                <TopBar
                    title={text('mobile.extension.title')}
                    left={<ShareCloseButton />}
                    right={canPost && <SharePostButton onPress={post} />}
                />
            ) : (
                <SendingBar progress={progress} onCancel={cancel} />
            )}
            <main className={styles.form} inert={progress !== undefined}>
                <div className="page">
                    <ErrorText error={share.error ?? error} className={styles.error} />
                    <textarea
                        className={styles.text}
                        aria-label={placeholder}
                        placeholder={placeholder}
                        autoComplete="off"
                        autoCapitalize="sentences"
                        value={value}
                        onChange={event => change({value: event.target.value})}
                    />
                    <ShareAttachmentList files={files} />
                </div>
                <div className="column">
                    <ShareCharacterCounter text={value} max={maxLength} />
                    <div className={`group ${styles.target}`}>
                        <ShareTeamButton
                            team={team}
                            onSelect={(chosen, first) => change({teamId: chosen.id, channelId: first?.id ?? ''})}
                        />
                        <ShareChannelButton
                            channel={channel}
                            teamId={teamId}
                            onSelect={({id}) => change({channelId: id})}
                        />
                    </div>
                </div>
            </main>
        </>
    );
}
