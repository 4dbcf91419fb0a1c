import {useEffect, useEffectEvent} from 'react';
import {announce} from '@/navigation/announcer';
import {useSelector} from '@/store/react';
import {getDeepLinkUrl} from '@/store/selectors/views';

/**
 * Lets screen readers read out the name of the open team, channel or list when its `id` changes. While the app follows a
 * link, this waits until the link's channel is open.
 */
export function useAnnouncedName(name = '', id = name): void {
    const hasDeepLink = useSelector(getDeepLinkUrl) !== '';
    const announceName = useEffectEvent(() => announce(name));
    useEffect(() => {
        if (id && !hasDeepLink) {
            announceName();
        }
    }, [id, hasDeepLink]);
}
