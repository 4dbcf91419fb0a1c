import {type AsyncAction, callServer} from '@/actions/server_call';
import type {DialogSubmission, DialogSubmissionResponse} from '@/client/integrations';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';

/** Submits an interactive dialog with the current channel and team. */
export const submitInteractiveDialog =
    (submission: DialogSubmission): AsyncAction<DialogSubmissionResponse> =>
    (dispatch, getState) => {
        const channel_id = getCurrentChannelId(getState());
        const team_id = getCurrentTeamId(getState());
        return dispatch(callServer(client => client.submitInteractiveDialog({...submission, channel_id, team_id})));
    };
