import {setTimeout as sleep} from 'node:timers/promises';
import type {ClientConfig} from '@/model/server';
import {notifyOfEndedSession} from '../push/notify';
import type {Chat} from './chat';
import {ApiError} from './errors';
import {FaultInjector} from './fault_injector';
import {type Routes, sendOk} from './http';
import type {Broadcast} from './hub';
import {changeConfig} from './rules/config';
import {publishTerms} from './rules/terms';
import {endSession} from './rules/users/sessions';
import {getUserByUsername} from './rules/users/users';

const PAGE = '<!doctype html><title>Bad gateway</title><h1>Bad gateway</h1>';

/** The functions by which tests make a server fail, wait or change. */
export type Controls = ReturnType<typeof createControls>;

/**
 * Routes are written as "POST /posts" or "GET /channels/:id/posts". `times` is the number of calls that are affected.
 * All arguments can be sent as JSON, because the functions are also available over HTTP.
 */
function createControls(chat: Chat, faults: FaultInjector) {
    return {
        /** Changes settings, feature flags ("FeatureFlag…") or the version. */
        changeConfig: (changes: ClientConfig) => changeConfig(chat, changes),
        publishTerms: (author: string, text: string) => publishTerms(chat, getUserByUsername(chat, author), text),

        fail: (route: string, status: ApiError['status'] = 500, times = 1, id = 'test.failure', message = 'Failed.') =>
            faults.add(route, times, () => {
                throw new ApiError(status, id, message);
            }),
        /** Answers with an HTML page, as proxies and network login pages do. */
        answerWithPage: (route: string, status = 502, times = 1) =>
            faults.add(route, times, () => new Response(PAGE, {status, headers: {'Content-Type': 'text/html'}})),
        /** Sends only the beginning of an answer, and closes the connection. */
        truncateAnswer: (route: string, times = 1) =>
            faults.add(
                route,
                times,
                () => new Response('{"', {headers: {'Content-Length': '1000', Connection: 'close'}}),
            ),
        /**
         * Answers like some other servers: leaves out fields that are empty, 0 or false, and sends `null` in place of
         * `{"status": "OK"}`.
         */
        answerSparsely(isSparse: boolean) {
            faults.isSparse = isSparse;
        },
        delay: (route: string, milliseconds: number, times = 1) => faults.add(route, times, () => sleep(milliseconds)),
        /** Lets calls of the route wait until `release`. */
        hold: (route: string) => faults.hold(route),
        release: (route: string) => faults.release(route),
        /** Ends all failures and delays of calls, and accepts connections again. */
        clearFaults() {
            faults.clear();
            chat.hub.refusesConnections = false;
            chat.hub.refusesResuming = false;
        },

        /** Signs the user out on all devices, and tells them by push message. */
        endSessions(username: string) {
            const {id} = getUserByUsername(chat, username);
            for (const session of [...chat.db.sessions.values()]) {
                if (session.user_id === id) {
                    notifyOfEndedSession(chat, session);
                    endSession(chat, session.token);
                }
            }
        },

        dropSockets: (username: string) => chat.hub.disconnect(getUserByUsername(chat, username).id),
        loseNextEvent: (username: string) => chat.hub.loseNextEvent(getUserByUsername(chat, username).id),
        refuseSockets(isRefused: boolean) {
            chat.hub.refusesConnections = isRefused;
        },
        refuseResuming(isRefused: boolean) {
            chat.hub.refusesResuming = isRefused;
        },
        sendEvent: (event: string, data: Record<string, unknown>, broadcast: Broadcast = {}) =>
            chat.hub.publish(event, data, broadcast),
    };
}

/** Offers the controls over HTTP: POST /test/fail with ["POST /posts", 503] calls `fail('POST /posts', 503)`. */
const createControlRoutes =
    (controls: Controls): Routes =>
    site => {
        for (const [name, control] of Object.entries(controls)) {
            site.post(`/test/${name}`, async c => {
                Reflect.apply(control, undefined, await c.req.json());
                return sendOk(c);
            });
        }
    };

/** The controls, with the middleware that makes calls fail and the routes that offer the controls over HTTP. */
export interface TestSupport {
    controls: Controls;
    faults: FaultInjector;
    routes: Routes;
}

export function createTestSupport(chat: Chat): TestSupport {
    const faults = new FaultInjector();
    const controls = createControls(chat, faults);
    return {controls, faults, routes: createControlRoutes(controls)};
}
