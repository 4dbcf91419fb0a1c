/*
 * Builds the main settings screen from two groups of rows: one that leads to other screens, and
 * one for help and problem reports. Both are plain lists handed to `SettingsRows`, which drops
 * those that are not shown. Handlers that need no data from the component are constants outside
 * it, while the others read the store when pressed. Reporting a problem also changes the state,
 * since the recorded errors are cleared once the email link was opened.
 */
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
import {getJoinableTeamIds} from '@/store/selectors/other_teams';
import {getProblemReportLink} from './problem_report';
import {SettingsRows} from './settings_rows';

/**
 * The second argument names the message for the title of the new screen, here the same one as the
 * label of the row.
 */
const goToNotifications = () => goToScreen('NotificationSettings', {id: 'user.settings.modal.notifications'});

const goToDisplaySettings = () => goToScreen('DisplaySettings', {id: 'user.settings.modal.display'});

const goToAdvancedSettings = () => goToScreen('AdvancedSettings', {id: 'mobile.advanced_settings.title'});

/**
 * Kept apart from `Settings` because these rows leave the app or open a link, and only they need
 * `dispatch`.
 */
function SupportRows() {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    // The empty default gives `isValidUrl` and `openLink` a string even when the server sets no
    // help link. The help row is shown only if the link passes that check.
    const {HelpLink = ''} = useSelector(getConfig);
    const openHelp = () => openLink(HelpLink);
    // Opens the email first and clears the errors afterwards. In the other order the report would
    // be built without them.
    const openErrorEmail = async () => {
        try {
            // The link is built at the moment of the press, so it includes errors recorded since
            // the last render.
            await openURL(getProblemReportLink(getState()));
            // Reached only if `openURL` succeeded. After a failure the errors are kept, and the
            // next attempt can still send them.
            dispatch(clearErrors());
        } catch {
            tell({title: 'mobile.mailTo.error.title', text: 'mobile.mailTo.error.text'});
        }
    };
    return (
        <SettingsRows
            rows={[
                {
                    label: text('mobile.help.title'),
                    tone: 'accent',
                    isShown: isValidUrl(HelpLink),
                    onPress: openHelp,
                    testID: 'general_settings.help.action',
                },
                {
                    label: text('sidebar_right_menu.report'),
                    tone: 'accent',
                    onPress: openErrorEmail,
                    testID: 'general_settings.report.action',
                },
            ]}
        />
    );
}

/** The main list of settings. */
export function Settings() {
    const text = useText();
    const {getState} = useStore();
    const {SiteName} = useSelector(getConfig);
    // The selector returns a boolean and not the list, so the screen renders again only when the
    // first team appears or the last one goes, not when 2 teams become 3.
    const hasTeams = useSelector(state => getJoinableTeamIds(state).length > 0);
    // `||` also replaces an empty site name, which `??` would let through. The title is used for
    // the label of the about row and for the screen it opens.
    const appTitle = SiteName || 'Corvantis';
    // The id has to match that of the button which `SettingsSidebar` puts in the top bar when it
    // opens this screen. Other ids are ignored.
    useTopBarButtons(id => {
        if (id === 'close-settings') {
            dismissModal();
        }
    });

    // Shown only while `hasTeams` is true. The server address is read on the press, because
    // nothing on this screen displays it.
    const goToSelectTeam = () => {
        // The next screen gets the address without its protocol.
        const currentUrl = removeProtocol(getCurrentUrl(getState()));
        goToScreen('SelectTeam', {id: 'mobile.routes.selectTeam'}, {currentUrl});
    };
    // Passes `appTitle` as a value for the message, since the title of the screen contains the
    // name of the app.
    const goToAbout = () => goToScreen('About', {id: 'about.title', values: {appTitle}});
    return (
        <main className="page" data-testid="general_settings.screen">
            <SettingsRows
                rows={[
                    {
                        label: text('user.settings.modal.notifications'),
                        icon: 'bell-outline',
                        onPress: goToNotifications,
                        testID: 'general_settings.notifications.action',
                    },
                    {
                        label: text('user.settings.modal.display'),
                        icon: 'layers-outline',
                        onPress: goToDisplaySettings,
                        testID: 'general_settings.display.action',
                    },
                    {
                        label: text('mobile.select_team.join_open'),
                        icon: 'menu',
                        isShown: hasTeams,
                        onPress: goToSelectTeam,
                        testID: 'general_settings.select_team.action',
                    },
                    {
                        label: text('mobile.advanced_settings.title'),
                        icon: 'tune',
                        onPress: goToAdvancedSettings,
                        testID: 'general_settings.advanced.action',
                    },
                    {
                        label: text('about.title', {appTitle}),
                        icon: 'information-outline',
                        onPress: goToAbout,
                        testID: 'general_settings.about.action',
                    },
                ]}
            />
            <SupportRows />
        </main>
    );
}
