import {deleteChannel, unarchiveChannel} from '@/actions/channels/archive_channel';
import {getChannel} from '@/actions/channels/load_channel';
import {handleSelectChannel, selectPenultimateChannel} from '@/actions/channels/switch_channel';
import {tell} from '@/alerts/alerts';
import type {MessageId} from '@/i18n/messages';
import {isArchivedChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {serverErrorId} from '@/model/server_error';
import {useDispatch, useStore} from '@/store/react';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getRedirectChannelForTeam} from '@/store/selectors/channels/default_channel';
import {getCurrentChannelId} from '@/store/selectors/current';
import {ChannelInfoActionRow} from './channel_info_action_row';
import {useChannelConfirmation} from './use_channel_confirmation';

interface Props {
    channel: ChannelRecord;
    /**
     * Closes the screen. Also resets the channel name in the top bar of the main screen, unless `isNameStale` is false.
     */
    close: (isNameStale: boolean) => void;
}

/** The server errors for a channel that somebody else has already archived or unarchived. */
const ALREADY_CHANGED_ERRORS = [
    'api.channel.delete_channel.deleted.app_error',
    'api.channel.unarchive_channel.unarchive.app_error',
];

/**
 * A row that archives or unarchives a channel after a confirmation, and closes the screen. After archiving, a user who
 * can't view archived channels returns to the previous channel.
 */
export function ArchiveChannelRow({channel, close}: Props) {
    const dispatch = useDispatch();
    const {getState} = useStore();
    const confirm = useChannelConfirmation(channel);

    const alertFailure = (error: unknown, fallback: MessageId) => {
        tell({text: fallback, values: {displayName: channel.display_name.trim()}, error});
        if (ALREADY_CHANGED_ERRORS.includes(serverErrorId(error))) {
            dispatch(getChannel(channel.id));
        }
    };
    const archive = async () => {
        const isSure = await confirm(
            'mobile.channel_info.alertTitleDeleteChannel',
            'mobile.channel_info.alertMessageDeleteChannel',
        );
        if (!isSure) {
            return;
        }
        const [, previousId] = getState().views.team.lastChannelForTeam[channel.team_id] ?? [];
        const {error} = await dispatch(deleteChannel(channel.id));
        if (error) {
            alertFailure(error, 'mobile.channel_info.delete_failed');
            return;
        }
        const state = getState();
        const canView = canViewArchivedChannels(state);
        // `deleteChannel` may have opened the default channel. Any other one was opened by the user in the meantime.
        const defaultId = canView ? undefined : getRedirectChannelForTeam(state, channel.team_id)?.id;
        if ([channel.id, defaultId].includes(getCurrentChannelId(state))) {
            if (canView) {
                dispatch(handleSelectChannel(channel.id));
            } else if (previousId !== defaultId) {
                dispatch(selectPenultimateChannel(channel.team_id));
            }
        }
        close(false);
    };
    const unarchive = async () => {
        const isSure = await confirm(
            'mobile.channel_info.alertTitleUnarchiveChannel',
            'mobile.channel_info.alertMessageUnarchiveChannel',
        );
        if (!isSure) {
            return;
        }
        const {error} = await dispatch(unarchiveChannel(channel.id));
        if (error) {
            alertFailure(error, 'mobile.channel_info.unarchive_failed');
        } else {
            close(false);
        }
    };
    return isArchivedChannel(channel) ? (
        <ChannelInfoActionRow
            id="archive"
            icon="archive-arrow-up-outline"
            label="mobile.routes.channelInfo.unarchive_channel"
            action={unarchive}
        />
    ) : (
        <ChannelInfoActionRow
            id="archive"
            icon="archive-outline"
            tone="danger"
            label="mobile.routes.channelInfo.delete_channel"
            action={archive}
        />
    );
}
