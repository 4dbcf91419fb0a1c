/*
 * Shows a sheet with one row per user. The IDs come from the opener, a selector turns them into
 * profiles, and each row works out its own name and hands the user's ID to `openProfile` when
 * pressed.
 */
import {useState} from 'react';
import {Row, SectionHeader} from '@/components/kit/rows/row';
import {SlideUpPanel} from '@/components/slide_up_panel/slide_up_panel';
import {ProfilePicture} from '@/components/users/profile_picture';
import {useText} from '@/i18n/use_text';
import type {UserRecord} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {dismissModal} from '@/navigation/helpers';
import {openProfile} from '@/navigation/open/open_profile';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {makeGetProfilesByIds} from '@/store/selectors/users/profiles';

interface ParticipantRowProps {
    user: UserRecord;
    onPress: (userId: string) => void;
}

/**
 * A component of its own because it calls hooks, which can't run inside the `map` over the users.
 */
function ParticipantRow({user, onPress}: ParticipantRowProps) {
    const text = useText();
    const {id, username} = user;
    const isMe = useSelector(getCurrentUserId) === id;
    const name = displayUsername(user, useSelector(getTeammateNameDisplaySetting));
    const you = isMe ? text('mobile.participants.you') : '';
    return (
        <Row
            leading={<ProfilePicture userId={id} size={32} showStatus={false} />}
            title={name}
            value={name === username ? undefined : `${you}  @${username}`}
            onPress={() => onPress(id)}
            testID={`participants_list.${id}`}
        />
    );
}

/** Lists the participants of a thread or a call, without users who are not loaded. A press opens the profile. */
export function ParticipantsList({userIds, listTitle}: ScreenProps['ParticipantsList']) {
    const text = useText();
    const componentId = useComponentId();
    // React calls the factory once, for the initial state, so the sheet keeps one selector of its
    // own while it is mounted. Calling the factory in the body would make a new selector in each
    // render.
    const [getProfiles] = useState(makeGetProfilesByIds);
    const users = useSelector(state => getProfiles(state, userIds));
    return (
        <SlideUpPanel initialPosition={0.55} onRequestClose={() => dismissModal({componentId})}>
            <SectionHeader>{listTitle ?? text('mobile.participants.header')}</SectionHeader>
            {users.map(user => (
                <ParticipantRow key={user.id} user={user} onPress={openProfile} />
            ))}
        </SlideUpPanel>
    );
}
