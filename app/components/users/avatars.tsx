import {useText} from '@/i18n/use_text';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {ProfilePicture} from './profile_picture';

interface Props {
    userIds: readonly string[];
    breakAt?: number;
    /** The title of the screen with all users. */
    listTitle?: string;
}

const SIZE_PX = 24;
const MAX_COUNT = 99;

/** The pictures of up to `breakAt` users, and the number of the others, up to 99. A press opens the list of all. */
export function Avatars({userIds, breakAt = 3, listTitle}: Props) {
    const text = useText();
    const title = listTitle ?? text('mobile.participants.header');
    const hidden = userIds.length - breakAt;
    return (
        <button
            type="button"
            className="pictures"
            aria-label={`${title}, ${userIds.length}`}
            onClick={() => showModalOverCurrentContext('ParticipantsList', {userIds, listTitle}, {topBar: {title}})}
        >
            {userIds.slice(0, breakAt).map(userId => (
                <ProfilePicture key={userId} userId={userId} size={SIZE_PX} showStatus={false} />
            ))}
            {hidden > 0 && <span>+{Math.min(hidden, MAX_COUNT)}</span>}
        </button>
    );
}
