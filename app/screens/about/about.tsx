/*
 * Draws the about page from two sources: the app's own version comes from the device module, while
 * the site name and the server's version, build hash and date come from the configuration in the
 * store. That configuration is read through one selector, so the page is drawn again when it
 * changes. The legal and notice links share a small component that hands their addresses to
 * `openLink`.
 */
import {appVersion, buildNumber} from '@platform/device';
import type {MouseEvent} from 'react';
import {openLink} from '@/alerts/open_link';
import {AppLogo} from '@/components/icons/app_logo';
import {IntlText} from '@/components/text/intl_text';
import {BuildConfig} from '@/config';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import styles from './about.module.css';

/**
 * Takes a message id instead of finished text, so that it can stand alone in the footer and also
 * be passed as a value into the translated notice.
 */
function Link({id, url}: {id: MessageId; url: string}) {
    const text = useText();
    const open = (event: MouseEvent) => {
        // The anchor has a real `href`, so without this the browser would follow the link itself
        // in addition to `openLink`.
        event.preventDefault();
        openLink(url);
    };
    return (
        <a href={url} className={styles.link} onClick={open}>
            {text(id)}
        </a>
    );
}

/** Shows the versions of the app and the server, with legal links. */
export function About() {
    const config = useSelector(getConfig);
    // The defaults replace fields that are undefined, which keeps the comparison below and the
    // message values on strings.
    const {SiteName = '', Version = '', BuildNumber = ''} = config;
    // With equal values the build number adds nothing, so the message without it is chosen:
    // '7.1.0' and '7.1.0' give `serverVersionNoBuild`, while '7.1.0' and '42' give
    // `serverVersion`. Two missing fields are both '' and count as equal.
    const isPlainVersion = BuildNumber === Version;
    return (
        <main className="page">
            <div className={styles.about}>
                <AppLogo className={styles.logo} />
                <h2 className={styles.title}>{SiteName}</h2>
                <IntlText as="p" id="mobile.about.appVersion" values={{version: appVersion, number: buildNumber}} />
                <IntlText
                    as="p"
                    id={isPlainVersion ? 'mobile.about.serverVersionNoBuild' : 'mobile.about.serverVersion'}
                    values={{version: Version, number: BuildNumber}}
                />
                <IntlText as="p" id="mobile.about.database" values={{type: config.SQLDriverName}} />
                <div className={styles.footer}>
                    <IntlText as="p" id="mobile.about.powered_by" values={{site: SiteName}} />
                    <IntlText
                        as="p"
                        id="mobile.about.copyright"
                        values={{currentYear: String(new Date().getFullYear())}}
                    />
                    {(config.TermsOfServiceLink || config.PrivacyPolicyLink) && (
                        <p>
                            {config.TermsOfServiceLink && (
                                <Link id="mobile.tos_link" url={BuildConfig.TermsOfServiceURL} />
                            )}
                            {config.TermsOfServiceLink && config.PrivacyPolicyLink && ' - '}
                            {config.PrivacyPolicyLink && (
                                <Link id="mobile.privacy_link" url={BuildConfig.PrivacyPolicyURL} />
                            )}
                        </p>
                    )}
                    <IntlText
                        as="p"
                        id="mobile.notice_text"
                        values={{
                            platform: <Link id="mobile.notice_platform_link" url={BuildConfig.PlatformNoticeURL} />,
                            mobile: <Link id="mobile.notice_mobile_link" url={BuildConfig.MobileNoticeURL} />,
                        }}
                    />
                    <div>
                        <IntlText as="p" id="about.hash" className={styles.heading} />
                        <p>{config.BuildHash}</p>
                    </div>
                    <div>
                        <IntlText as="p" id="about.date" className={styles.heading} />
                        <p>{config.BuildDate}</p>
                    </div>
                </div>
            </div>
        </main>
    );
}
