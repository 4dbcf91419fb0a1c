import {useText} from '@/i18n/use_text';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {ProfilePicture} from './profile_picture';

interface Props {
    userIds: readonly string[];
    /** How many of them are shown. */
    breakAt?: number;
    /** What the list of all of them is called. */
    listTitle?: string;
}

const SIZE = 24;
const MOST_COUNTED = 99;

/** Several people, each over the one before. All of them are a press away. */
export function Avatars({userIds, breakAt = 3, listTitle}: Props) {
    const text = useText();
    const hidden = userIds.length - breakAt;
    return (
        <button
            type="button"
            className="pictures"
            aria-label={listTitle ?? text('mobile.participants.header')}
            onClick={() => showModalOverCurrentContext('ParticipantsList', {userIds, listTitle})}
        >
            {userIds.slice(0, breakAt).map(userId => (
                <ProfilePicture key={userId} userId={userId} size={SIZE} showStatus={false} />
            ))}
            {hidden > 0 && <span>+{Math.min(hidden, MOST_COUNTED)}</span>}
        </button>
    );
}
