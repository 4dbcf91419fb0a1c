import {useSelector} from '@/store/react';
import {getWritability} from '@/store/selectors/drafts';
import {DraftInput} from './draft_input';
import {ArchivedChannelNotice, ReadOnlyChannelNotice} from './notices';

interface Props {
    channelId: string;
    /** Of the thread that is written in. */
    rootId?: string;
    testID: string;
}

/** What stands under the messages: the composer, or why there is none. */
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
