import {useEffect} from 'react';
import {useDispatch, useSelector} from 'react-redux';
import {init} from '@/actions/live/connection';
import {openTeam} from '@/actions/teams/open_team';
import {selectDefaultTeam} from '@/actions/teams/team_selection';
import type {GlyphName} from '@/components/icon_glyphs';
import {OrvicIcon} from '@/components/orvic_icon';
import {SafeAreaLayout} from '@/components/safe_area_layout';
import {ThemedStatusBar} from '@/components/themed_status_bar';
import {useServerConditions} from '@/hooks/use_server_conditions';
import {useText} from '@/i18n/use_text';
import {openMainSideMenu, openSettingsSideMenu} from '@/navigation/helpers';
import type {ScreenProps} from '@/navigation/screens';
import {ChannelList} from '@/screens/main_sidebar/channel_list';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import type {AppDispatch} from '@/store/store';
import {createStyleSheet} from '@/styles/style_sheet';

const styles = createStyleSheet({
    bar: {display: 'flex', alignItems: 'center', height: 56, padding: '0 4px'},
    button: {display: 'grid', placeItems: 'center', width: 48, height: 48, borderRadius: 24},
    title: {
        flex: 1,
        padding: '0 8px',
        overflow: 'hidden',
        fontSize: 18,
        fontWeight: 600,
        textOverflow: 'ellipsis',
        whiteSpace: 'nowrap',
    },
});

const BarButton = ({icon, label, onPress}: {icon: GlyphName; label: string; onPress: () => void}) => (
    <button type="button" className={styles.button} aria-label={label} onClick={onPress}>
        <OrvicIcon name={icon} />
    </button>
);

/** The first screen of a signed-in user. */
export function Channel({disableTermsModal}: ScreenProps['Channel']) {
    const text = useText();
    const dispatch = useDispatch<AppDispatch>();
    const userId = useSelector(getCurrentUserId);
    const teamId = useSelector(getCurrentTeamId);
    const team = useSelector((state: GlobalState) => getCurrentTeam(state)?.display_name);
    useServerConditions(disableTermsModal);
    useEffect(() => {
        // While the app begins anew there is no user for a moment.
        if (userId && teamId) {
            dispatch(openTeam(teamId));
        } else if (userId) {
            dispatch(selectDefaultTeam());
        }
    }, [dispatch, userId, teamId]);
    useEffect(() => {
        if (userId) {
            dispatch(init());
        }
    }, [dispatch, userId]);

    const header = (
        <header className={styles.bar}>
            <BarButton icon="menu-variant" label={text('mobile.channel_list.channels')} onPress={openMainSideMenu} />
            <h1 className={styles.title}>{team}</h1>
            <BarButton icon="dots-vertical" label={text('mobile.routes.settings')} onPress={openSettingsSideMenu} />
        </header>
    );
    return (
        <SafeAreaLayout headerComponent={header} excludeFooter>
            <ThemedStatusBar />
            <ChannelList />
        </SafeAreaLayout>
    );
}
