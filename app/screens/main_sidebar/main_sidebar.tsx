import {useSelector} from 'react-redux';
import {useTheme} from '@/hooks/use_theme';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {ChannelList} from './channel_list';

const getStyles = makeStyleSheetFromTheme(theme => ({
    sidebar: {
        display: 'flex',
        flex: 1,
        flexDirection: 'column',
        minHeight: 0,
        background: theme.sidebarBg,
        color: theme.sidebarText,
    },
    team: {
        padding: 'calc(14px + var(--inset-top)) 20px 14px',
        background: theme.sidebarHeaderBg,
        color: theme.sidebarHeaderTextColor,
        fontSize: 20,
        fontWeight: 600,
        lineHeight: '28px',
    },
}));

export function MainSidebar() {
    const styles = getStyles(useTheme());
    const team = useSelector((state: GlobalState) => getCurrentTeam(state)?.display_name);
    return (
        <nav className={styles.sidebar}>
            <h2 className={styles.team}>{team}</h2>
            <ChannelList />
        </nav>
    );
}
