import {useDispatch} from 'react-redux';
import {logout} from '@/actions/session/logout';
import {IntlText} from '@/components/intl_text';
import {OrvicIcon} from '@/components/orvic_icon';
import {useTheme} from '@/hooks/use_theme';
import type {AppDispatch} from '@/store/store';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';

const getStyles = makeStyleSheetFromTheme(theme => ({
    menu: {
        flex: 1,
        padding: 'calc(8px + var(--inset-top)) 0 0',
        background: theme.centerChannelBg,
        color: theme.errorTextColor,
    },
    row: {
        display: 'flex',
        gap: 16,
        alignItems: 'center',
        width: '100%',
        minHeight: 56,
        padding: '0 20px',
        '&:active': {background: changeOpacity(theme.errorTextColor, 0.08)},
    },
}));

export function SettingsSidebar() {
    const styles = getStyles(useTheme());
    const dispatch = useDispatch<AppDispatch>();
    return (
        <div className={styles.menu}>
            <button type="button" className={styles.row} onClick={() => dispatch(logout())}>
                <OrvicIcon name="exit-to-app" />
                <IntlText id="sidebar_right_menu.logout" />
            </button>
        </div>
    );
}
