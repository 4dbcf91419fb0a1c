import {appVersion, buildNumber} from '@platform/device';
import type {MouseEvent} from 'react';
import {useSelector} from 'react-redux';
import {openLink} from '@/alerts/open_link';
import {AppLogo} from '@/components/app_logo';
import {IntlText} from '@/components/intl_text';
import {ThemedStatusBar} from '@/components/themed_status_bar';
import {BuildConfig} from '@/config';
import {useTheme} from '@/hooks/use_theme';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {getConfig} from '@/store/selectors/config';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {secondaryText} from '@/styles/theme_colors';
import {changeOpacity} from '@/utils/colors';

const getStyles = makeStyleSheetFromTheme(theme => ({
    screen: {
        flex: 1,
        padding: '0 calc(20px + var(--inset-right)) calc(24px + var(--inset-bottom)) calc(20px + var(--inset-left))',
        overflowY: 'auto',
        background: changeOpacity(theme.centerChannelColor, 0.06),
        color: theme.centerChannelColor,
        userSelect: 'text',
    },
    column: {maxWidth: 560, margin: '0 auto'},
    logo: {display: 'block', height: 200, margin: '0 auto', color: theme.centerChannelColor},
    title: {marginBottom: 8, fontSize: 22, fontWeight: 600, lineHeight: '28px'},
    footer: {
        display: 'grid',
        gap: 12,
        marginTop: 24,
        color: secondaryText(theme),
        fontSize: 12,
        lineHeight: '16px',
        overflowWrap: 'anywhere',
    },
    heading: {fontWeight: 600},
    // A finger needs more room than the text takes.
    link: {padding: '12px 0', color: theme.linkColor, textDecoration: 'none'},
}));

function Link({id, url}: {id: MessageId; url: string}) {
    const text = useText();
    const styles = getStyles(useTheme());
    const open = (event: MouseEvent) => {
        event.preventDefault();
        openLink(url, text);
    };
    return (
        <a href={url} className={styles.link} onClick={open}>
            {text(id)}
        </a>
    );
}

/** Which app and which server this is. */
export function About() {
    const styles = getStyles(useTheme());
    const config = useSelector(getConfig);
    const {SiteName = '', Version = '', BuildNumber = ''} = config;
    const isPlainVersion = BuildNumber === Version;
    return (
        <div className={styles.screen}>
            <ThemedStatusBar />
            <div className={styles.column}>
                <AppLogo className={styles.logo} width={120} />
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
        </div>
    );
}
