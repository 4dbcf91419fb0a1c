import {afterTyping} from '@platform/typing';
import {expectLink} from '@/actions/links/follow_link';
import {createCallContext, createCallRequest, getCall} from '@/model/apps/calls';
import {AppCallTypes} from '@/model/apps/constants';
import type {AppBindingRecord, AppCallRequest, AppContext, AppFormRecord} from '@/model/apps/types';
import {getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import type {Thunk} from '@/store/store';
import {doAppCall} from './do_app_call';
import {type AnswerHandlers, handleAppAnswer} from './handle_app_answer';
import {showAppForm} from './show_app_form';

interface CallPlace extends Pick<AppContext, 'post_id' | 'root_id'> {
    channel_id: string;
}

interface CallOptions extends Pick<AnswerHandlers, 'showText' | 'showError' | 'closeScreen'> {
    /** The default expand levels. Those of the binding override them. */
    expand?: AppCallRequest['expand'];
}

/**
 * Runs the binding that the user pressed: opens its form, or calls the app and handles the response. Does nothing if
 * neither the form nor the binding has a call.
 */
export const runBinding =
    (binding: AppBindingRecord, place: CallPlace, {expand, ...handlers}: CallOptions): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const call = getCall(binding);
        if (!call) {
            return;
        }
        const team_id = getTeamIdOfChannel(getState(), place.channel_id);
        const request = createCallRequest(call, createCallContext(binding, {...place, team_id}), {expand});
        const openForm = async (form: AppFormRecord) => {
            await handlers.closeScreen?.();
            afterTyping(() => dispatch(showAppForm(form, request)));
        };
        if (binding.form) {
            await openForm(binding.form);
            return;
        }
        const openLink = dispatch(expectLink());
        const result = await dispatch(doAppCall(request, AppCallTypes.SUBMIT));
        await dispatch(handleAppAnswer(result, {...handlers, openForm, openLink}));
    };
