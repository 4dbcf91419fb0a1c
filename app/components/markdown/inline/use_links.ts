import {letTypeAhead} from '@platform/typed_ahead';
import {useMemo} from 'react';
import {handleGotoLocation} from '@/actions/links/follow_link';
import {openLink} from '@/alerts/open_link';
import {useText} from '@/i18n/use_text';
import {DeepLinkTypes, getURLAndMatch} from '@/model/deep_links';
import {dismissAllModalsAndPopToRoot} from '@/navigation/helpers';
import {offerCopy} from '@/navigation/open/copy_menu';
import {useDispatch, useStore} from '@/store/react';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

/** Deep links that work in a message. Links to direct and group messages only work from outside the app. */
const FOLLOWED_TYPES: readonly string[] = [DeepLinkTypes.CHANNEL, DeepLinkTypes.PERMALINK, DeepLinkTypes.PLUGIN];

export interface Links {
    /**
     * Opens channels, messages and plugins of the server in the app, and other pages outside of it. Does nothing for
     * direct and group channels.
     */
    open: (href: string) => void;
    offerCopy: (href: string) => void;
}

/** The handlers of all links in a text. They are shared, because a text may have thousands of links. */
export function useLinks(): Links {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    return useMemo(() => {
        const open = async (href: string) => {
            const {url, match} = getURLAndMatch(href, getCurrentUrl(getState()), getConfig(getState()).SiteURL);
            if (url && !match) {
                openLink(url);
            } else if (match && FOLLOWED_TYPES.includes(match.type)) {
                letTypeAhead(dispatch(handleGotoLocation(href)));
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
