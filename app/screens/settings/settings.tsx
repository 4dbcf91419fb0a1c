import {openURL} from '@platform/open_url';
import {clearErrors} from '@/actions/server/errors';
import {tell} from '@/alerts/alerts';
import {openLink} from '@/alerts/open_link';
import {useText} from '@/i18n/use_text';
import {isValidUrl, removeProtocol} from '@/model/links';
import {dismissModal, goToScreen} from '@/navigation/helpers';
import {useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch, useSelector, useStore} from '@/store/react';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import {getJoinableTeamIds} from '@/store/selectors/teams';
import {LinkRows} from './link_rows';
import {problemReportAddress} from './problem_report';

/** Where all settings of the user begin. */
export function Settings() {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    const {HelpLink = '', SiteName} = useSelector(getConfig);
    const hasTeams = useSelector(state => getJoinableTeamIds(state).length > 0);
    useTopBarButtons(id => {
        if (id === 'close-settings') {
            dismissModal();
        }
    });

    const reportProblem = async () => {
        try {
            await openURL(problemReportAddress(getState()));
            dispatch(clearErrors());
        } catch {
            tell({title: 'mobile.mailTo.error.title', text: 'mobile.mailTo.error.text'});
        }
    };
    return (
        <main className="page" data-testid="general_settings.screen">
            <LinkRows
                rows={[
                    {
                        label: text('user.settings.modal.notifications'),
                        icon: 'bell-outline',
                        open: () => goToScreen('NotificationSettings', {id: 'user.settings.modal.notifications'}),
                        testID: 'general_settings.notifications.action',
                    },
                    {
                        label: text('user.settings.modal.display'),
                        icon: 'layers-outline',
                        open: () => goToScreen('DisplaySettings', {id: 'user.settings.modal.display'}),
                        testID: 'general_settings.display.action',
                    },
                    {
                        label: text('mobile.select_team.join_open'),
                        icon: 'menu',
                        isShown: hasTeams,
                        open: () =>
                            goToScreen(
                                'SelectTeam',
                                {id: 'mobile.routes.selectTeam'},
                                {
                                    currentUrl: removeProtocol(getCurrentUrl(getState())),
                                },
                            ),
                        testID: 'general_settings.select_team.action',
                    },
                    {
                        label: text('mobile.advanced_settings.title'),
                        icon: 'tune',
                        open: () => goToScreen('AdvancedSettings', {id: 'mobile.advanced_settings.title'}),
                        testID: 'general_settings.advanced.action',
                    },
                    {
                        label: text('about.title', {appTitle: SiteName || 'Corvantis'}),
                        icon: 'information-outline',
                        open: () =>
                            goToScreen('About', {id: 'about.title', values: {appTitle: SiteName || 'Corvantis'}}),
                        testID: 'general_settings.about.action',
                    },
                ]}
            />
            <LinkRows
                rows={[
                    {
                        label: text('mobile.help.title'),
                        tone: 'accent',
                        isShown: isValidUrl(HelpLink),
                        open: () => openLink(HelpLink),
                        testID: 'general_settings.help.action',
                    },
                    {
                        label: text('sidebar_right_menu.report'),
                        tone: 'accent',
                        open: reportProblem,
                        testID: 'general_settings.report.action',
                    },
                ]}
            />
        </main>
    );
}
