import {IntlText} from '@/components/intl_text';
import {useTheme} from '@/hooks/use_theme';
import {useTopBarButtons} from '@/navigation/screen_context';
import {Navigation} from '@/navigation/service';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {secondaryText} from '@/styles/theme_colors';

const getStyles = makeStyleSheetFromTheme(theme => ({
    text: {margin: 'auto', color: secondaryText(theme)},
}));

/** Stands for a screen that is still to come. Any button in its bar leads out of it. */
export function PlainScreen() {
    const styles = getStyles(useTheme());
    useTopBarButtons(() => Navigation.back());
    return <IntlText as="p" id="mobile.navigation.nothing_here" className={styles.text} />;
}
