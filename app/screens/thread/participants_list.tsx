import {useState} from 'react';
import {Row, SectionHeader} from '@/components/kit/rows/row';
import {SlideUpPanel} from '@/components/slide_up_panel/slide_up_panel';
import {ProfilePicture} from '@/components/users/profile_picture';
import {useSinglePress} from '@/hooks/use_single_press';
import {useText} from '@/i18n/use_text';
import {displayUsername} from '@/model/users/users';
import {dismissModal} from '@/navigation/helpers';
import {openProfile} from '@/navigation/open/open_profile';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {makeGetProfilesByIds} from '@/store/selectors/users/profiles';

/** Who takes part in a thread or a call. */
export function ParticipantsList({userIds, listTitle}: ScreenProps['ParticipantsList']) {
    const text = useText();
    const press = useSinglePress();
    const componentId = useComponentId();
    const myId = useSelector(getCurrentUserId);
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    const [getProfiles] = useState(makeGetProfilesByIds);
    const users = useSelector(state => getProfiles(state, userIds));
    return (
        <SlideUpPanel initialPosition={0.55} onRequestClose={() => dismissModal({componentId})}>
            <SectionHeader>{listTitle ?? text('mobile.participants.header')}</SectionHeader>
            {users.map(user => {
                const {id, username} = user;
                const name = displayUsername(user, nameDisplay);
                const you = id === myId ? text('mobile.participants.you') : '';
                return (
                    <Row
                        key={id}
                        leading={<ProfilePicture userId={id} size={32} showStatus={false} />}
                        title={name}
                        value={name === username ? undefined : `${you}  @${username}`}
                        onPress={() => press(() => openProfile(id))}
                        testID={`participants_list.${id}`}
                    />
                );
            })}
        </SlideUpPanel>
    );
}
