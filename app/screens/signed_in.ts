/* What a signed-in user sees first, and what the app does for nobody else. */
export {selectDefaultChannel} from '@/actions/channels/channel_switching';
export {getTeams} from '@/actions/teams/teams';
export {Channel} from './channel/channel';
export {MainSidebar} from './main_sidebar/main_sidebar';
export {SettingsSidebar} from './settings_sidebar/settings_sidebar';
