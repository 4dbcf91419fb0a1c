import type {AppBindingRecord, AppCallRequest, AppCallResponse} from '@/model/apps/types';
import type {ChannelRecord} from '@/model/channels/types';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {ApiError} from '../errors';

/** What a user asks of an app. */
export interface AppCall {
    chat: Chat;
    user: UserRow;
    request: AppCallRequest;
}

type Answer = AppCallResponse | string;

/** A program that offers itself in menus, commands and posts, and answers when it is called. */
export interface App {
    id: string;
    /** The account that its answers come from. */
    botName: string;
    /** What it offers at each place, in one channel. */
    getBindings: (chat: Chat, user: UserRow, channel: ChannelRecord) => AppBindingRecord[];
    /** Calls by their path, the kind of the call at its end. A text is sent as it is, even when it is no JSON. */
    calls: Record<string, (call: AppCall) => Answer | Promise<Answer>>;
    /** Web pages of its own, by their path on the server. They are open to everyone. */
    pages: Record<string, string>;
}

export const bindingsFor = (chat: Chat, user: UserRow, channel: ChannelRecord): AppBindingRecord[] =>
    chat.apps.flatMap(app => app.getBindings(chat, user, channel));

export async function callApp({chat, user, request}: AppCall): Promise<Answer> {
    const app = chat.apps.find(({id}) => id === request.context.app_id);
    const answer = app && Object.hasOwn(app.calls, request.path) ? app.calls[request.path] : undefined;
    if (!app || !answer) {
        throw new ApiError(404, 'apps.call.not_found.app_error', 'No app answers this call.');
    }
    const answered = await answer({chat, user, request});
    const bot = [...chat.db.users.values()].find(({username}) => username === app.botName);
    return typeof answered === 'string' ? answered : {...answered, app_metadata: {bot_user_id: bot?.id ?? ''}};
}

/** Tells a user's devices to ask again for what the apps offer. */
export const refreshBindings = (chat: Chat, user: UserRow): void =>
    chat.hub.publish('custom_com.halvane.apps_refresh_bindings', {}, {user_id: user.id});
