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

/** Shows the composer below the messages, or a notice if the user can't post in the channel. */
export function PostDraft({channelId, rootId, testID}: Props) {
    const writability = useSelector(state => getWritability(state, channelId));
    switch (writability) {
        case 'archived':
        case 'deactivated':
            return (
                <ArchivedChannelNotice
                    deactivated={writability === 'deactivated'}
                    rootId={rootId}
                    testID={`${testID}.archived`}
                />
            );
        case 'read_only':
            return <ReadOnlyChannelNotice testID={`${testID}.read_only`} />;
        default:
            return <DraftInput key={rootId || channelId} target={{channelId, rootId}} testID={testID} />;
    }
}
