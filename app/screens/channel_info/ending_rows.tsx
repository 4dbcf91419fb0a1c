/*
 * Shows the rows that close a direct or group conversation, or leave, archive or unarchive a
 * channel. The channel's type and the option flags decide which rows appear, and each press runs
 * its handler through the shared press hook. Leaving, archiving and unarchiving ask first through
 * one helper, then dispatch and look at the error in the result. Archiving and unarchiving keep
 * the screen open after a failure, while leaving closes it either way.
 */
import {deleteChannel, unarchiveChannel} from '@/actions/channels/archive_channel';
import {leaveChannel} from '@/actions/channels/leave_channel';
import {getChannel} from '@/actions/channels/load_channel';
import {handleSelectChannel, selectPenultimateChannel} from '@/actions/channels/switch_channel';
import {closeDMChannel, closeGMChannel} from '@/actions/conversations/show_conversation';
import {alertErrorWithFallback, confirm} from '@/alerts/alerts';
import {Row} from '@/components/kit/rows/row';
import {useSinglePress} from '@/hooks/use_single_press';
import {useLocale} from '@/i18n/locale_provider';
import {lowerCase} from '@/i18n/lower_case';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {isDirectChannel, isGroupChannel, isOpenChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {serverErrorId} from '@/model/server_error';
import {useDispatch, useSelector, useStore} from '@/store/react';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getChannelOptions} from '@/store/selectors/channels/channel_options';
import {sameFields} from '@/utils/records';

interface Props {
    channel: ChannelRecord;
    /** With false, the title of the channel on the screen stays as it is. */
    close: (isNameStale?: boolean) => void;
}

/** What tells the app that the channel is another one than it knows: somebody else was faster. */
const OUTDATED = ['api.channel.delete_channel.deleted.app_error', 'api.channel.unarchive_channel.unarchive.app_error'];

/** What ends the user's part in a channel, or the channel itself. */
export function EndingRows({channel, close}: Props) {
    const text = useText();
    const locale = useLocale();
    const press = useSinglePress();
    const dispatch = useDispatch();
    // Gives the handlers access to the state at the moment they need it. A value selected during
    // render could be old by the time a confirmation and a server call are over.
    const {getState} = useStore();
    const {canLeave, canArchive, canUnarchive} = useSelector(getChannelOptions, sameFields);
    const displayName = channel.display_name.trim();

    // Builds the question for the three confirmed actions and resolves to the user's answer. The
    // title takes the channel term as translated, while the message takes it in lower case for use
    // inside a sentence: "Public Channel" would become "public channel". The locale matters
    // because lower-casing depends on the language, as with the Turkish I.
    const isSure = (title: MessageId, message: MessageId) => {
        // Whatever is not an open channel is called private here. The rows for direct and group
        // conversations don't ask, so they don't come through this.
        const kind = isOpenChannel(channel)
            ? 'mobile.channel_info.publicChannel'
            : 'mobile.channel_info.privateChannel';
        const term = text(kind);
        return confirm({
            title: text(title, {term}),
            text: text(message, {term: lowerCase(term, locale), name: displayName}),
            accept: text('mobile.channel_info.alertYes'),
            decline: text('mobile.channel_info.alertNo'),
        });
    };
    // Shared by archive and unarchive. The fallback text names the action that failed.
    const tellFailure = (error: unknown, fallback: MessageId) => {
        alertErrorWithFallback(text, error, fallback, {displayName});
        // If somebody else has already archived the channel, archiving fails with the first id of
        // the list. Loading the channel again brings the store up to date, so that the rows can
        // change to fit. With other errors there is no sign that the stored channel is old, and it
        // is left alone.
        if (OUTDATED.includes(serverErrorId(error))) {
            dispatch(getChannel(channel.id));
        }
    };

    // Takes the action for the conversation type and returns the handler that press runs. The
    // screen closes after the action has settled, not at the time of the press.
    const endConversation = (end: typeof closeDMChannel | typeof closeGMChannel) => async () => {
        await dispatch(end(channel));
        close();
    };
    const leave = async () => {
        if (
            await isSure('mobile.channel_info.alertTitleLeaveChannel', 'mobile.channel_info.alertMessageLeaveChannel')
        ) {
            const {error} = await dispatch(leaveChannel(channel, true));
            // The alert doesn't end the handler: the screen closes after a failed attempt to leave
            // as well.
            if (error) {
                alertErrorWithFallback(text, error, 'mobile.failed_network_action.title');
            }
            close();
        }
    };
    const archive = async () => {
        if (
            !(await isSure(
                'mobile.channel_info.alertTitleDeleteChannel',
                'mobile.channel_info.alertMessageDeleteChannel',
            ))
        ) {
            // Declined, so the channel and the screen stay as they are.
            return;
        }
        const {error} = await dispatch(deleteChannel(channel.id));
        if (error) {
            tellFailure(error, 'mobile.channel_info.delete_failed');
            return;
        }
        // Asked only after the channel is archived, as the answer decides where the user ends up.
        // Those who may view archived channels have the same channel selected again; the others
        // are taken to another channel, chosen for this channel's team.
        if (canViewArchivedChannels(getState())) {
            dispatch(handleSelectChannel(channel.id));
        } else {
            dispatch(selectPenultimateChannel(channel.team_id));
        }
        // False keeps the title on the screen as it is. The early return above means that a failed
        // archive doesn't get here.
        close(false);
    };
    const unarchive = async () => {
        if (
            !(await isSure(
                'mobile.channel_info.alertTitleUnarchiveChannel',
                'mobile.channel_info.alertMessageUnarchiveChannel',
            ))
        ) {
            return;
        }
        const {error} = await dispatch(unarchiveChannel(channel.id));
        if (error) {
            tellFailure(error, 'mobile.channel_info.unarchive_failed');
        } else {
            // Unlike after archiving, no channel is selected here, since the user stays in the
            // same one.
            close(false);
        }
    };

    // Shared by the two closing rows and the leave row, so a test can end the user's part without
    // knowing the channel type. The archive and unarchive rows share another id in the same way.
    const leaveTestID = 'channel_info.leave.action';
    return (
        <div className="group">
            {isDirectChannel(channel) && (
                <Row
                    icon="close"
                    tone="danger"
                    title={text('mobile.channel_list.closeDM')}
                    onPress={() => press(endConversation(closeDMChannel))}
                    testID={leaveTestID}
                />
            )}
            {isGroupChannel(channel) && (
                <Row
                    icon="close"
                    tone="danger"
                    title={text('mobile.channel_list.closeGM')}
                    onPress={() => press(endConversation(closeGMChannel))}
                    testID={leaveTestID}
                />
            )}
            {canLeave && (
                <Row
                    icon="exit-to-app"
                    tone="danger"
                    title={text('navbar.leave')}
                    onPress={() => press(leave)}
                    testID={leaveTestID}
                />
            )}
            {canArchive && (
                <Row
                    icon="archive-outline"
                    tone="danger"
                    title={text('mobile.routes.channelInfo.delete_channel')}
                    onPress={() => press(archive)}
                    testID="channel_info.archive.action"
                />
            )}
            {canUnarchive && (
                <Row
                    icon="archive-arrow-up-outline"
                    title={text('mobile.routes.channelInfo.unarchive_channel')}
                    onPress={() => press(unarchive)}
                    testID="channel_info.archive.action"
                />
            )}
        </div>
    );
}
