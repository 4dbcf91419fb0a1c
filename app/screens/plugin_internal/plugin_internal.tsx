import {useEffect, useState} from 'react';
import {openLink} from '@/alerts/open_link';
import {EmptyState} from '@/components/kit/states/empty_state';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useLinks} from '@/components/markdown/inline/use_links';
import {useText} from '@/i18n/use_text';
import {isValidUrl} from '@/model/links';
import {setButtons} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getCurrentUrl} from '@/store/selectors/config';
import {concatStyles} from '@/styles/class_names';
import {findPluginPage} from './find_plugin_page';
import styles from './plugin_internal.module.css';

/**
 * Without "allow-top-navigation", the page can't replace the app by accident. It has the app's origin, and with it the
 * user's session, because plugins are a part of the chat server.
 */
const SANDBOX_PERMISSIONS =
    'allow-same-origin allow-scripts allow-forms allow-modals allow-downloads allow-popups allow-popups-to-escape-sandbox';

/**
 * Shows the web page of a plugin in a frame, with a button to open it in the browser. A link to any other page gives an
 * error message.
 */
export function PluginInternal({link}: ScreenProps['PluginInternal']) {
    const text = useText();
    const componentId = useComponentId();
    const serverUrl = useSelector(getCurrentUrl);
    const page = findPluginPage(link, serverUrl);
    const [isLoaded, setLoaded] = useState(false);
    const links = useLinks();

    const label = text('mobile.plugin_page.open_outside');
    useEffect(() => {
        const openOutside = {id: 'open-outside', icon: 'open-in-new' as const, accessibilityLabel: label};
        setButtons(componentId, {rightButtons: page ? [openOutside] : []});
    }, [componentId, label, page]);
    useTopBarButtons(id => {
        if (page && id === 'open-outside') {
            openLink(page);
        }
    });

    /**
     * Opens links to plugins' pages in the frame, without a step in the history, as Back closes this screen. Other links
     * open as in messages, because most websites refuse to be framed.
     */
    const followLink = (event: MouseEvent) => {
        const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]:not([download])');
        if (!link || event.defaultPrevented || !isValidUrl(String(link.href))) {
            return;
        }
        event.preventDefault();
        if (findPluginPage(link.href, serverUrl)) {
            link.ownerDocument.location.replace(link.href);
        } else {
            links.open(link.href);
        }
    };

    if (!page) {
        return <EmptyState title={text('mobile.link.error.title')}>{text('mobile.link.error.text')}</EmptyState>;
    }
    return (
        <>
            <iframe
                key={page}
                className={concatStyles(styles.frame, !isLoaded && styles.hidden)}
                src={page}
                title={page}
                sandbox={SANDBOX_PERMISSIONS}
                onLoad={({currentTarget}) => {
                    setLoaded(true);
                    // The browser hides the document of another site, to which the page can redirect.
                    currentTarget.contentDocument?.addEventListener('click', followLink);
                }}
                data-testid="plugin_internal.page"
            />
            {!isLoaded && (
                <div className={styles.loading}>
                    <LoadingSpinner />
                </div>
            )}
        </>
    );
}
