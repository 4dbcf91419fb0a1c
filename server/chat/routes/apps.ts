/*
 * Registers the apps' own routes, then one route that lists bindings and one that calls an app. A
 * call goes from the raw body through type checks into an `AppCallRequest`, and `callApp` gives
 * the answer. Both routes pass a given channel id through `getReadableChannel` before any app code
 * gets the request.
 */
import type {AppCallRequest, AppContext} from '@/model/apps/types';
import {invalidParam} from '../errors';
import {isRecord, type Routes, readRecord, textField} from '../http';
import {callApp, getBindings} from '../integrations/apps';
import {getReadableChannel} from '../rules/channels/channel_access';

/** The routes by which clients load what the apps offer, and call an app, and the apps' own routes. */
export const apps: Routes = (plugins, chat) => {
    for (const {addRoutes} of chat.apps) {
        addRoutes(plugins, chat);
    }

    const path = '/com.halvane.apps/api/v1';

    plugins.get(`${path}/bindings`, c => {
        const user = c.get('user');
        return c.json(getBindings(chat, user, getReadableChannel(chat, user, c.req.query('channel_id') ?? '')));
    });

    plugins.post(`${path}/call`, async c => {
        const user = c.get('user');
        // These two are objects, so they are taken out here, and the rest of the body is read as
        // text fields.
        const {context, values, ...body} = await readRecord(c);
        if (!isRecord(context)) {
            throw invalidParam('context');
        }
        const channelId = textField(context, 'channel_id');
        // The returned channel isn't needed, only the check. A call without a channel skips it.
        if (channelId) {
            getReadableChannel(chat, user, channelId);
        }
        // `app_id` comes after the spread, so the checked text replaces whatever the client's
        // context had there. Other context fields pass through unchecked, and `values` that aren't
        // a record become an empty one.
        const request: AppCallRequest = {
            path: textField(body, 'path'),
            context: {...(context as Partial<AppContext>), app_id: textField(context, 'app_id')},
            values: isRecord(values) ? (values as AppCallRequest['values']) : {},
            query: textField(body, 'query'),
            selected_field: textField(body, 'selected_field'),
            raw_command: textField(body, 'raw_command'),
        };
        const answer = await callApp({chat, user, request});
        return typeof answer === 'string' ? c.text(answer) : c.json(answer);
    });
};
