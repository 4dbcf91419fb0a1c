import {setTimeout as sleep} from 'node:timers/promises';
import type {ClientConfig} from '@/model/server';
import {notifyOfEndedSession} from '../push/notify';
import type {Chat} from './chat';
import {Disturbances} from './disturbances';
import {ApiError} from './errors';
import {done, type Routes} from './http';
import type {Broadcast} from './hub';
import {changeConfig} from './rules/config';
import {publishTerms} from './rules/terms';
import {endSession} from './rules/users/sessions';
import {userNamed} from './rules/users/users';

const PAGE = '<!doctype html><title>Bad gateway</title><h1>Bad gateway</h1>';

export type Controls = ReturnType<typeof createControls>;

/**
 * What tests do to a server. Routes are written as "POST /posts" or "GET /channels/:id/posts". All arguments are plain
 * data, so that every control can be called over HTTP too.
 */
function createControls(chat: Chat, disturbances: Disturbances) {
    return {
        /** Settings, feature flags ("FeatureFlag…") and the version. */
        changeConfig: (changes: ClientConfig) => changeConfig(chat, changes),
        publishTerms: (author: string, text: string) => publishTerms(chat, userNamed(chat, author), text),

        fail: (route: string, status: ApiError['status'] = 500, times = 1, id = 'test.failure', message = 'Failed.') =>
            disturbances.add(route, times, () => {
                throw new ApiError(status, id, message);
            }),
        /** Answers with a web page, as proxies and portals on the way do. */
        answerWithPage: (route: string, status = 502, times = 1) =>
            disturbances.add(route, times, () => new Response(PAGE, {status, headers: {'Content-Type': 'text/html'}})),
        /** Begins an answer that never gets to its end. */
        breakOff: (route: string, times = 1) =>
            disturbances.add(
                route,
                times,
                () => new Response('{"', {headers: {'Content-Length': '1000', Connection: 'close'}}),
            ),
        delay: (route: string, milliseconds: number, times = 1) =>
            disturbances.add(route, times, () => sleep(milliseconds)),
        /** Lets calls of the route wait until it is released. */
        hold: (route: string) => disturbances.hold(route),
        release: (route: string) => disturbances.release(route),
        /** Takes back all that calls and connections were to meet. */
        undisturb() {
            disturbances.end();
            chat.hub.refusesConnections = false;
            chat.hub.refusesResuming = false;
        },

        endSessions(username: string) {
            const {id} = userNamed(chat, username);
            for (const session of [...chat.db.sessions.values()]) {
                if (session.user_id === id) {
                    notifyOfEndedSession(chat, session);
                    endSession(chat, session.token);
                }
            }
        },

        dropSockets: (username: string) => chat.hub.drop(userNamed(chat, username).id),
        loseNextEvent: (username: string) => chat.hub.loseNextEvent(userNamed(chat, username).id),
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

/** POST /test/fail with ["POST /posts", 503] does what `fail('POST /posts', 503)` does. */
const controlsOverHttp =
    (controls: Controls): Routes =>
    site => {
        for (const [name, control] of Object.entries(controls)) {
            site.post(`/test/${name}`, async c => {
                Reflect.apply(control, undefined, await c.req.json());
                return done(c);
            });
        }
    };

/** The controls, and what they need in the way of a request. */
export interface Testing {
    controls: Controls;
    disturbances: Disturbances;
    routes: Routes;
}

export function createTesting(chat: Chat): Testing {
    const disturbances = new Disturbances();
    const controls = createControls(chat, disturbances);
    return {controls, disturbances, routes: controlsOverHttp(controls)};
}
