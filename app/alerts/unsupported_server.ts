import {Client4} from '@/client/client4';
import {BuildConfig} from '@/config';
import type {FormatText} from '@/i18n/use_text';
import {ViewTypes} from '@/model/views';
import {Alert} from '@/navigation/alert';
import {isMinimumServerVersion} from '@/utils/version';
import {openLink} from './open_link';

const {MAJOR_VERSION, MIN_VERSION, PATCH_VERSION, FULL_VERSION} = ViewTypes.RequiredServer;

/** Whether the server is new enough. Before its first response, the version is unknown and counts as supported. */
export function isSupportedServer(): boolean {
    const version = Client4.getServerVersion();
    return !version || isMinimumServerVersion(version, MAJOR_VERSION, MIN_VERSION, PATCH_VERSION);
}

/**
 * Shows an alert that the server is too old for the app, without checking it. Only administrators get the link on how
 * to update it.
 */
export function unsupportedServer(isSystemAdmin: boolean, text: FormatText): void {
    if (!isSystemAdmin) {
        Alert.alert(
            text('mobile.unsupported_server.title'),
            text('mobile.unsupported_server.message'),
            [{text: text('mobile.unsupported_server.ok')}],
            {cancelable: false},
        );
        return;
    }
    Alert.alert(
        text('mobile.server_upgrade.title'),
        text('mobile.server_upgrade.alert_description', {serverVersion: FULL_VERSION}),
        [
            {text: text('mobile.server_upgrade.dismiss')},
            {
                text: text('mobile.server_upgrade.learn_more'),
                style: 'cancel',
                onPress: () => openLink(BuildConfig.ServerLifecycleURL),
            },
        ],
        {cancelable: false},
    );
}
