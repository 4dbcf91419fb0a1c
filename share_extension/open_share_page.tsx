import {registerServiceWorker} from '@platform/installation';
import {hideFocusRingAfterTouch} from '@platform/keyboard';
import {markPageZoom} from '@platform/page_zoom';
import {ignoreRepeatedClicks} from '@platform/repeated_clicks';
import {claimShare, leaveSharePage} from '@platform/shared_content';
import {createRoot} from 'react-dom/client';
import {ShareExtensionRoot} from './share_extension_root';

/**
 * Shows the form for the content that another app has shared. Closes the page if that was already sent or discarded.
 */
export async function openSharePage(): Promise<void> {
    if (await claimShare()) {
        markPageZoom();
        hideFocusRingAfterTouch();
        ignoreRepeatedClicks();
        createRoot(document.getElementById('root') ?? document.body).render(<ShareExtensionRoot />);
        // The service worker receives the shares. The browser may have deleted it with the app's data.
        registerServiceWorker().catch(() => undefined);
    } else {
        leaveSharePage();
    }
}
