/*
 * Renders a link whose press is handled by the app. A click goes through `follow` to `usePress`,
 * which calls `open` by way of `once`. `open` then compares the URL with the current server and
 * chooses where it leads.
 */
import type {MouseEvent, ReactNode} from 'react';
import {useDispatch, useStore} from 'react-redux';
import {handleGotoLocation} from '@/actions/integrations/goto_location';
import {openLink} from '@/alerts/open_link';
import {usePress} from '@/hooks/use_press';
import {useSinglePress} from '@/hooks/use_single_press';
import {useText} from '@/i18n/use_text';
import {DeepLinkTypes, getURLAndMatch} from '@/model/deep_links';
import {offerCopy} from '@/navigation/copy_menu';
import {dismissAllModals, popToRoot} from '@/navigation/helpers';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import type {GlobalState} from '@/store/state';
import type {AppDispatch} from '@/store/store';

/** Links to conversations are followed only from outside the app. */
const FOLLOWED: readonly string[] = [DeepLinkTypes.CHANNEL, DeepLinkTypes.PERMALINK, DeepLinkTypes.PLUGIN];

export function MarkdownLink({href, className, children}: {href: string; className?: string; children: ReactNode}) {
    const text = useText();
    const dispatch = useDispatch<AppDispatch>();
    const {getState} = useStore<GlobalState>();
    const once = useSinglePress();

    const open = async () => {
        // The store is read at the time of the press, so the link needs no subscription to the
        // server's settings.
        const {url, match} = getURLAndMatch(href, getCurrentUrl(getState()), getConfig(getState()).SiteURL);
        // Other pages go to `openLink`. A deep link of a type that isn't in `FOLLOWED` matches
        // neither branch, and the press does nothing.
        if (url && !match) {
            openLink(url, text);
        } else if (match && FOLLOWED.includes(match.type)) {
            // Not awaited: for a channel, the modals start to close without waiting for this to
            // finish.
            dispatch(handleGotoLocation(href, text));
            if (match.type === DeepLinkTypes.CHANNEL) {
                await dismissAllModals();
                await popToRoot();
            }
        }
    };
    // `onClick` is taken out because `press` is spread after `onClick={follow}` and would replace
    // it.
    const {onClick, ...press} = usePress({
        onPress: () => once(open),
        onLongPress: () => offerCopy(text, 'mobile.markdown.link.copy_url', href),
    });
    const follow = (event: MouseEvent) => {
        event.preventDefault();
        onClick?.(event);
    };
    return (
        <a href={href} className={className} onClick={follow} {...press}>
            {children}
        </a>
    );
}
