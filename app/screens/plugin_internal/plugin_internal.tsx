import {useEffect, useState} from 'react';
import {openLink} from '@/alerts/open_link';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {EmptyState} from '@/components/kit/states/notices';
import {useText} from '@/i18n/use_text';
import {setButtons} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getCurrentUrl} from '@/store/selectors/config';
import {findPluginPage} from './find_plugin_page';
import styles from './plugin_internal.module.css';

/** Without "allow-same-origin", the page can read neither the storage nor the session of the app. */
const SANDBOX_PERMISSIONS =
    'allow-scripts allow-forms allow-modals allow-downloads allow-popups allow-popups-to-escape-sandbox';

/**
 * Shows the web page of a plugin in a sandboxed frame, with a button to open it in the browser. A link to any other page
 * gives an error message.
 */
export function PluginInternal({link}: ScreenProps['PluginInternal']) {
    const text = useText();
    const componentId = useComponentId();
    const serverUrl = useSelector(getCurrentUrl);
    const page = findPluginPage(link, serverUrl);
    const [isLoaded, setLoaded] = useState(false);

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

    if (!page) {
        return <EmptyState title={text('mobile.link.error.title')}>{text('mobile.link.error.text')}</EmptyState>;
    }
    return (
        <>
            <iframe
                key={page}
                className={styles.frame}
                src={page}
                title={page}
                sandbox={SANDBOX_PERMISSIONS}
                onLoad={() => setLoaded(true)}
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
