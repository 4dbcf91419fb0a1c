import {type AsyncAction, callServer} from '@/actions/server_call';
import type {DialogSubmission, DialogSubmissionResponse} from '@/model/integrations';
import {getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';

/** Submits an interactive dialog with the channel in which it was opened, and its team. */
export const submitInteractiveDialog =
    (submission: DialogSubmission): AsyncAction<DialogSubmissionResponse> =>
    (dispatch, getState) => {
        const channel_id = getState().entities.integrations.dialogChannelId || getCurrentChannelId(getState());
        const team_id = getTeamIdOfChannel(getState(), channel_id);
        return dispatch(callServer(client => client.submitInteractiveDialog({...submission, channel_id, team_id})));
    };
