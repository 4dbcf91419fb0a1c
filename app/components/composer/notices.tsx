import type {RefObject} from 'react';
import {selectPenultimateChannel} from '@/actions/channels/switch_channel';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Button} from '@/components/kit/buttons/button';
import {FormattedMarkdownText} from '@/components/markdown/formatted_markdown_text';
import {useText} from '@/i18n/use_text';
import {popToRoot} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import styles from './composer.module.css';

/* Notices that replace the composer in channels where the user can't post. */

interface NoticeProps {
    /** Gets the element of the text, which can have the focus. */
    textRef: RefObject<HTMLParagraphElement | null>;
    testID: string;
}

interface ArchivedProps extends NoticeProps {
    channelId: string;
    /** Whether the channel is a conversation with a deactivated user. */
    deactivated: boolean;
    /** Set in a thread, which the button closes, too. */
    rootId?: string;
}

/**
 * Says that the channel is archived or the other user is deactivated, with a button that goes to the previous channel. In a
 * thread above another channel or the list of threads, the button only closes the thread.
 */
export function ArchivedChannelNotice({channelId, deactivated, rootId, textRef, testID}: ArchivedProps) {
    const t = useText();
    const dispatch = useDispatch();
    const teamId = useSelector(getCurrentTeamId);
    const isOpen = useSelector(state => getCurrentChannelId(state) === channelId && !getViewingGlobalThreads(state));
    const close = () => {
        if (rootId) {
            popToRoot();
        }
        if (isOpen) {
            dispatch(selectPenultimateChannel(teamId));
        }
    };
    return (
        <footer className={`${styles.composer} ${styles.notice}`} data-testid={testID}>
            <p ref={textRef} tabIndex={-1}>
                <FormattedMarkdownText id={deactivated ? 'create_post.deactivated' : 'archivedChannelMessage'} />
            </p>
            <Button kind="primary" onPress={close}>
                {t('center_panel.archived.closeChannel')}
            </Button>
        </footer>
    );
}

export function ReadOnlyChannelNotice({textRef, testID}: NoticeProps) {
    const t = useText();
    return (
        <footer className={`${styles.composer} ${styles.readOnly}`} data-testid={testID}>
            <OrvicIcon name="glasses" />
            <p ref={textRef} tabIndex={-1}>
                {t('mobile.create_post.read_only')}
            </p>
        </footer>
    );
}
