import {useMemo} from 'react';
import {handleGotoLocation} from '@/actions/integrations/follow_link';
import {openLink} from '@/alerts/open_link';
import {useText} from '@/i18n/use_text';
import {DeepLinkTypes, getURLAndMatch} from '@/model/deep_links';
import {dismissAllModalsAndPopToRoot} from '@/navigation/helpers';
import {offerCopy} from '@/navigation/open/copy_menu';
import {useDispatch, useStore} from '@/store/react';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

/** Links to conversations are followed only from outside the app. */
const FOLLOWED: readonly string[] = [DeepLinkTypes.CHANNEL, DeepLinkTypes.PERMALINK, DeepLinkTypes.PLUGIN];

export interface Links {
    open: (href: string) => void;
    offerCopy: (href: string) => void;
}

/** What the links of a text do. They share it: a text may have thousands of them. */
export function useLinks(): Links {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    return useMemo(() => {
        const open = async (href: string) => {
            const {url, match} = getURLAndMatch(href, getCurrentUrl(getState()), getConfig(getState()).SiteURL);
            if (url && !match) {
                openLink(url);
            } else if (match && FOLLOWED.includes(match.type)) {
                dispatch(handleGotoLocation(href));
                if (match.type === DeepLinkTypes.CHANNEL) {
                    await dismissAllModalsAndPopToRoot();
                }
            }
        };
        return {
            open: preventDoubleTap(open),
            offerCopy: href => offerCopy(text, 'mobile.markdown.link.copy_url', href),
        };
    }, [text, dispatch, getState]);
}
