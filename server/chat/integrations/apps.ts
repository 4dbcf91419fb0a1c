import type {AppBindingRecord, AppCallRequest, AppCallResponse} from '@/model/apps/types';
import type {ChannelRecord} from '@/model/channels/types';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {ApiError} from '../errors';
import type {Routes} from '../http';

/** A user's call to an app. */
export interface AppCall {
    chat: Chat;
    user: UserRow;
    request: AppCallRequest;
}

type Answer = AppCallResponse | string;

/** An app that adds commands, menu items and buttons to the client, and answers when the user chooses one. */
export interface App {
    id: string;
    /** The username of the bot that the answers come from. */
    botName: string;
    /** Returns the commands, menu items and buttons for a channel. */
    getBindings: (chat: Chat, user: UserRow, channel: ChannelRecord) => AppBindingRecord[];
    /**
     * Handlers by path, such as "/order/submit" or "/order/form". If one returns a text, clients get exactly that text,
     * even if it is not valid JSON.
     */
    calls: Record<string, (call: AppCall) => Answer | Promise<Answer>>;
    /** Adds the app's pages and what they request, for signed-in users. The paths begin below "/plugins". */
    addRoutes: Routes;
}

/** Returns the commands, menu items and buttons that all apps offer in a channel. */
export const getBindings = (chat: Chat, user: UserRow, channel: ChannelRecord): AppBindingRecord[] =>
    chat.apps.flatMap(app => app.getBindings(chat, user, channel));

/** Runs the handler of the app for a call. Throws if there is none. */
export async function callApp({chat, user, request}: AppCall): Promise<Answer> {
    const app = chat.apps.find(({id}) => id === request.context.app_id);
    const handler = app && Object.hasOwn(app.calls, request.path) ? app.calls[request.path] : undefined;
    if (!app || !handler) {
        throw new ApiError(404, 'apps.call.not_found.app_error', 'No app answers this call.');
    }
    const answer = await handler({chat, user, request});
    const bot = [...chat.db.users.values()].find(({username}) => username === app.botName);
    return typeof answer === 'string' ? answer : {...answer, app_metadata: {bot_user_id: bot?.id ?? ''}};
}

/** Makes the user's devices load the bindings of the apps again. */
export const refreshBindings = (chat: Chat, user: UserRow): void =>
    chat.hub.publish('custom_com.halvane.apps_refresh_bindings', {}, {user_id: user.id});
