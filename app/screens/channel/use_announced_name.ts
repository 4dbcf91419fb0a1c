import {useEffect, useEffectEvent} from 'react';
import {announce} from '@/navigation/announcer';
import {useSelector} from '@/store/react';
import {getDeepLinkUrl} from '@/store/selectors/views';

/**
 * Lets screen readers read out the name of what is open when its `id` changes. While a link is followed, this waits for
 * what it opens.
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
