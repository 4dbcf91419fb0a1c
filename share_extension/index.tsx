/*
 * Claims the share before anything is rendered, and leaves the page if the claim fails.
 */
import {claimShare, leaveSharePage} from '@platform/shared_content';
import {createRoot} from 'react-dom/client';
import {ShareExtensionRoot} from './share_extension_root';

if (await claimShare()) {
    createRoot(document.getElementById('root') ?? document.body).render(<ShareExtensionRoot />);
} else {
    leaveSharePage();
}
