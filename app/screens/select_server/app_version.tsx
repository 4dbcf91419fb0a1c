import {appVersion, buildNumber} from '@platform/device';
import {IntlText} from '@/components/text/intl_text';
import styles from './app_version.module.css';

export const AppVersion = () => (
    <IntlText
        as="p"
        id="mobile.about.appVersion"
        values={{version: appVersion, number: buildNumber}}
        className={styles.version}
    />
);
