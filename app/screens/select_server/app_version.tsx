import {appVersion, buildNumber} from '@platform/device';
import {IntlText} from '@/components/intl_text';
import {createStyleSheet} from '@/styles/style_sheet';

const styles = createStyleSheet({version: {paddingTop: 16, fontSize: 12, lineHeight: '16px', textAlign: 'center'}});

export const AppVersion = () => (
    <IntlText
        as="p"
        id="mobile.about.appVersion"
        values={{version: appVersion, number: buildNumber}}
        className={styles.version}
    />
);
