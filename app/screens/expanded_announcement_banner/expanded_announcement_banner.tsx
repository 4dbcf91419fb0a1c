/*
 * Shows the whole banner text from the server's config as Markdown, on a screen of its own.
 * Following a channel link closes the screen, and so does dismissing the banner, which goes
 * through the store first.
 */
import {dismissBanner} from '@/actions/server/dismiss_banner';
import {Button} from '@/components/kit/buttons/button';
import {Markdown} from '@/components/markdown/markdown';
import {IntlText} from '@/components/text/intl_text';
import {popTopScreen} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import styles from './expanded_announcement_banner.module.css';

/** The full text of the announcement banner, with a button that hides the banner if the server allows that. */
export function ExpandedAnnouncementBanner() {
    const dispatch = useDispatch();
    const componentId = useComponentId();
    // The setting is a string, so it is compared with 'true' below and any other value, or none,
    // hides the button. A missing text becomes an empty one.
    const {BannerText = '', AllowBannerDismissal} = useSelector(getConfig);
    const close = () => popTopScreen(componentId);
    const dismiss = () => {
        // The result isn't awaited, so the screen closes at once.
        dispatch(dismissBanner(BannerText));
        close();
    };
    return (
        <>
            <main className={`page ${styles.text}`} data-testid="expanded_announcement_banner.screen">
                <Markdown value={BannerText} disableGallery onChannelLinkPress={close} />
            </main>
            {AllowBannerDismissal === 'true' && (
                <footer className={`column ${styles.footer}`}>
                    <Button kind="primary" onPress={dismiss} className={styles.dismiss}>
                        <IntlText id="announcment_banner.dont_show_again" />
                    </Button>
                </footer>
            )}
        </>
    );
}
