/*
 * Takes the place of the share form once sending has yielded a channel id. The arrow in the top
 * bar and the button in the middle both close the page without a result, and so does the phone's
 * Back while `ShareCloseButton` is mounted.
 */
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Button} from '@/components/kit/buttons/button';
import {EmptyState} from '@/components/kit/states/empty_state';
import {TopBar} from '@/components/kit/top_bar';
import {useText} from '@/i18n/use_text';
import {useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {HalvaneShare} from './halvane_share';
import styles from './share.module.css';
import {ShareCloseButton} from './share_buttons';

/** Confirms that the share was posted to the channel, and has buttons that close the page. */
export function ShareSent({channelId}: {channelId: string}) {
    const text = useText();
    // Selects just the name, so other changes of the channel don't cause a render. It is undefined
    // if the store doesn't have the channel.
    const channel = useSelector(state => getChannel(state, channelId)?.display_name);
    // The status role marks the confirmation as a live region for screen readers.
    return (
        <>
            <TopBar title={text('mobile.extension.title')} left={<ShareCloseButton />} />
            <main role="status" className={styles.sent}>
                <EmptyState
                    title={text('mobile.share_extension.sent', {channel})}
                    drawing={<OrvicIcon name="check-circle" size={64} />}
                    action={
                        <Button kind="primary" onPress={() => HalvaneShare.close(null)}>
                            {text('mobile.share_extension.error_close')}
                        </Button>
                    }
                />
            </main>
        </>
    );
}
