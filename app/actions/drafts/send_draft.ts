import {channelTimezones, getChannelStats, memberCountsByGroup} from '@/actions/channels/channel_stats';
import {expectAnswer} from '@/actions/integrations/scroll_to_answer';
import {ensureLoaded, getLoads} from '@/actions/loads';
import {addReactionToLatestPost} from '@/actions/posts/react_to_post';
import {createPost} from '@/actions/posts/send_post';
import {tellFailure} from '@/actions/server_call';
import {handleClearFailedFiles, handleClearFiles} from '@/actions/uploads/draft_files';
import {setStatus} from '@/actions/users/statuses';
import {mapGroupMentions} from '@/model/composer/group_mentions';
import {planSend, type SendPlan} from '@/model/composer/plan_send';
import {buildChannelWideMentionMessage, buildGroupMentionsMessage} from '@/model/composer/questions';
import {type DraftTarget, toFileInfo} from '@/model/drafts';
import {askToLeaveOutOfOffice} from '@/model/users/out_of_office';
import {perServices} from '@/services';
import {getChannelMemberCountsByGroup} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getSendContext, selectFilesFromDraft} from '@/store/selectors/drafts';
import {getFormatText} from '@/store/selectors/settings/format_text';
import {isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import {selectDraft} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';
import {alertAttachmentFail, alertChannelWideMention, alertSendToGroups} from './composer_alerts';
import {saveDraft} from './save_draft';

/*
 * This folder handles unsent messages; their files are in the folder uploads. `sendDraft` starts here: `planSend` decides
 * on the next step, and `STEP_ACTIONS` runs it.
 */

/** The message for a draft that could not be sent. Undefined if it was sent, or if the user cancelled. */
type ErrorMessage = string | undefined;

type Step<Name extends SendPlan['step']> = (
    target: DraftTarget,
    text: string,
    plan: Extract<SendPlan, {step: Name}>,
) => Thunk<Promise<ErrorMessage>>;

/** Returns the current text, because the user can go on typing during a request. */
const getText =
    ({channelId, rootId}: DraftTarget): Thunk<string> =>
    (_dispatch, getState, {events}) => {
        events.emit('SAVE_DRAFTS');
        return selectDraft(getState(), channelId, rootId)?.draft ?? '';
    };

/** Clears the text that was sent. Text that was typed since then stays. */
const clearText =
    (target: DraftTarget, sent: string): Thunk =>
    dispatch => {
        const text = dispatch(getText(target));
        if (text.startsWith(sent)) {
            dispatch(saveDraft(target, text.slice(sent.length)));
        }
    };

const post: Step<'post'> =
    (target, text) =>
    async (dispatch, getState, {events}) => {
        const {channelId: channel_id, rootId: root_id = ''} = target;
        const files = selectFilesFromDraft(getState(), target);
        if (files.some(({loading, failed}) => loading || failed)) {
            // The user added a file while a question was open. Sending now would leave it out.
            return undefined;
        }
        dispatch(createPost({channel_id, root_id, message: text}, files.map(toFileInfo)));
        dispatch(clearText(target, text));
        dispatch(handleClearFiles(target));
        // The user may have opened another channel during a request.
        if (root_id || channel_id === getCurrentChannelId(getState())) {
            events.emit('scroll-to-bottom', root_id ? 'Thread' : 'Channel');
        }
        return undefined;
    };

/** Starts again if the text was changed during a request. While the question is open, the text can't be changed. */
const postIfConfirmed =
    (target: DraftTarget, text: string, question?: Thunk<Promise<boolean>>): Thunk<Promise<ErrorMessage>> =>
    async dispatch => {
        const current = dispatch(getText(target));
        if (current !== text) {
            return dispatch(runNextStep(target, current));
        }
        return !question || (await dispatch(question)) ? dispatch(post(target, text, {step: 'post'})) : undefined;
    };

/** Counts the time zones of the members, or returns 0 if the composer hasn't loaded them yet. */
const countTimezones =
    (channelId: string): Thunk<number> =>
    dispatch => {
        const load = dispatch(getLoads()).entries.get(channelTimezones(channelId).key);
        return ((load?.state.data ?? []) as string[]).length;
    };

const STEP_ACTIONS: {[Name in SendPlan['step']]: Step<Name>} = {
    refuse: () => async () => undefined,
    post,
    react:
        (target, text, {emojiName}) =>
        async dispatch => {
            const {data} = await dispatch(addReactionToLatestPost(emojiName, target.rootId));
            if (data) {
                dispatch(clearText(target, text));
            }
            return undefined;
        },
    ask_about_failed_files: (target, text) => async dispatch => {
        if (!(await dispatch(alertAttachmentFail()))) {
            return undefined;
        }
        dispatch(handleClearFailedFiles(target));
        return dispatch(runNextStep(target, text));
    },
    ask_to_leave_out_of_office:
        (target, text, {status}) =>
        async (dispatch, getState, {ask}) => {
            if (await ask(askToLeaveOutOfOffice(getFormatText(getState()), status))) {
                dispatch(tellFailure(setStatus({user_id: getCurrentUserId(getState()), status})));
                dispatch(clearText(target, text));
            }
            return undefined;
        },
    run_command: (target, text) => async (dispatch, getState) => {
        // Loaded on demand, because few messages are commands.
        const commands = await import('@/actions/commands/run_command').catch(() => undefined);
        const endCommand = dispatch(expectAnswer(target.channelId));
        const error = commands
            ? await dispatch(commands.runCommand(text, target))
            : getFormatText(getState())('mobile.failed_network_action.title');
        endCommand();
        if (!error) {
            dispatch(clearText(target, text));
        }
        return error;
    },
    count_members: (target, text) => async (dispatch, getState) => {
        await dispatch(getChannelStats(target.channelId));
        const isKnown = getSendContext(getState(), target).memberCount !== undefined;
        // If the count can't be loaded, the message is posted without a question. It is sent when the connection is
        // back.
        return dispatch(isKnown ? runNextStep(target, dispatch(getText(target))) : postIfConfirmed(target, text));
    },
    ask_to_notify_channel:
        (target, text, {memberCount, onlyHere}) =>
        dispatch => {
            const timezones = dispatch(countTimezones(target.channelId));
            const message = buildChannelWideMentionMessage(memberCount, timezones, onlyHere);
            return dispatch(postIfConfirmed(target, text, alertChannelWideMention(message)));
        },
    ask_to_notify_groups:
        (target, text, {groups}) =>
        async (dispatch, getState) => {
            const {channelId} = target;
            // The composer has loaded them, unless the line is slow.
            await dispatch(ensureLoaded(memberCountsByGroup(channelId, isTimezoneEnabled(getState()))));
            const {groupMentionsSet, memberNotifyCount, channelTimezoneCount} = mapGroupMentions(
                getChannelMemberCountsByGroup(getState(), channelId),
                groups,
            );
            const message = buildGroupMentionsMessage([...groupMentionsSet], memberNotifyCount, channelTimezoneCount);
            return dispatch(postIfConfirmed(target, text, memberNotifyCount ? alertSendToGroups(message) : undefined));
        },
};

const runNextStep =
    (target: DraftTarget, text: string): Thunk<Promise<ErrorMessage>> =>
    (dispatch, getState) => {
        const state = getState();
        const plan = planSend(text, selectFilesFromDraft(state, target), getSendContext(state, target));
        return dispatch((STEP_ACTIONS[plan.step] as Step<typeof plan.step>)(target, text, plan as never));
    };

/** The channels and threads whose drafts are being sent. */
const sendingOf = perServices('drafts being sent', () => new Set<string>());

/**
 * Sends the draft of a channel or thread: posts the text, or runs the command or reaction that it contains. Asks the
 * user first where necessary. Does nothing while the same draft is being sent. Resolves to the error message of a
 * command that has failed, or to undefined. Does not wait until a post has reached the server.
 */
export const sendDraft =
    (target: DraftTarget, text: string): Thunk<Promise<ErrorMessage>> =>
    async (dispatch, _getState, services) => {
        const sending = sendingOf(services);
        const targetId = target.rootId || target.channelId;
        if (sending.has(targetId)) {
            return undefined;
        }
        sending.add(targetId);
        dispatch(saveDraft(target, text));
        try {
            return await dispatch(runNextStep(target, text));
        } finally {
            sending.delete(targetId);
        }
    };
