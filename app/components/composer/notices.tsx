import {type ReactNode, useRef} from 'react';
import {selectPenultimateChannel} from '@/actions/channels/switch_channel';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Button} from '@/components/kit/buttons/button';
import {FormattedMarkdownText} from '@/components/markdown/formatted_markdown_text';
import {useLostFocus} from '@/hooks/use_lost_focus';
import {useText} from '@/i18n/use_text';
import {popToRoot} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import styles from './composer.module.css';

/* Notices that replace the composer in channels where the user can't post. */

/** The text of a notice. Gets the focus of a user who was writing, so that screen readers read it out. */
function NoticeText({children}: {children: ReactNode}) {
    const element = useRef<HTMLParagraphElement>(null);
    useLostFocus(element);
    return (
        <p ref={element} tabIndex={-1}>
            {children}
        </p>
    );
}

interface ArchivedProps {
    /** Whether the channel is a conversation with a deactivated user. */
    deactivated: boolean;
    /** Set in a thread, which the button closes, too. */
    rootId?: string;
    testID: string;
}

/**
 * Says that the channel is archived or the other user is deactivated, with a button that goes to the previous channel.
 */
export function ArchivedChannelNotice({deactivated, rootId, testID}: ArchivedProps) {
    const t = useText();
    const dispatch = useDispatch();
    const teamId = useSelector(getCurrentTeamId);
    const close = () => {
        if (rootId) {
            popToRoot();
        }
        dispatch(selectPenultimateChannel(teamId));
    };
    return (
        <footer className={`${styles.composer} ${styles.notice}`} data-testid={testID}>
            <NoticeText>
                <FormattedMarkdownText id={deactivated ? 'create_post.deactivated' : 'archivedChannelMessage'} />
            </NoticeText>
            <Button kind="primary" onPress={close}>
                {t('center_panel.archived.closeChannel')}
            </Button>
        </footer>
    );
}

export function ReadOnlyChannelNotice({testID}: {testID: string}) {
    const t = useText();
    return (
        <footer className={`${styles.composer} ${styles.readOnly}`} data-testid={testID}>
            <OrvicIcon name="glasses" />
            <NoticeText>{t('mobile.create_post.read_only')}</NoticeText>
        </footer>
    );
}
