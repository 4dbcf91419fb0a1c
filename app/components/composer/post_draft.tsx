import {forgetTypedAhead} from '@platform/typed_ahead';
import {useLayoutEffect, useRef} from 'react';
import {takeLostFocus} from '@/navigation/host/focus';
import {useSelector} from '@/store/react';
import {getWritability} from '@/store/selectors/drafts';
import {DraftInput} from './draft_input';
import {ArchivedChannelNotice, ReadOnlyChannelNotice} from './notices';

interface Props {
    channelId: string;
    /** The root post of a thread. Undefined for the channel itself. */
    rootId?: string;
    testID: string;
}

/**
 * Shows the composer below the messages, or a notice if the user can't post in the channel. Needs a `key` of the channel or
 * thread.
 */
export function PostDraft({channelId, rootId, testID}: Props) {
    const writability = useSelector(state => getWritability(state, channelId));
    const notice = useRef<HTMLParagraphElement>(null);
    const lastWritability = useRef(writability);
    // When the channel is archived, the text field vanishes, perhaps while the user writes. Screen readers then read the
    // notice. A layout effect, because the list of messages may appear at the same time and take the focus a little later.
    useLayoutEffect(() => {
        if (notice.current) {
            // The text would go to the channel that the user opens next.
            forgetTypedAhead();
        }
        if (writability !== lastWritability.current) {
            lastWritability.current = writability;
            takeLostFocus(notice.current);
        }
    }, [writability]);
    switch (writability) {
        case 'archived':
        case 'deactivated':
            return (
                <ArchivedChannelNotice
                    channelId={channelId}
                    deactivated={writability === 'deactivated'}
                    rootId={rootId}
                    textRef={notice}
                    testID={`${testID}.archived`}
                />
            );
        case 'read_only':
            return <ReadOnlyChannelNotice textRef={notice} testID={`${testID}.read_only`} />;
        default:
            return <DraftInput target={{channelId, rootId}} testID={testID} />;
    }
}
