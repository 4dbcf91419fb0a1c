import {spawn} from 'node:child_process';
import {once} from 'node:events';
import {mkdtempSync, readFileSync, rmSync} from 'node:fs';
import {type AddressInfo, createServer} from 'node:net';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {vi} from 'vitest';
import {WebSocket} from 'ws';
import {findProgram} from '../support/find_program';

/*
 * Playwright works only with its own builds of WebKit and Firefox. These drivers control the installed ones through
 * their standard protocols: WebDriver for WebKit, and WebDriver BiDi for Firefox.
 */

/** Controls a page in a browser. */
export interface Driver {
    open: (url: string) => Promise<unknown>;
    /** Evaluates an expression whose value is the promise of a string. */
    evaluate: (expression: string) => Promise<string>;
    /** Performs input actions, which both protocols define in the same way. */
    perform: (sources: object[]) => Promise<unknown>;
    close: () => void;
}

/** WebKit's window can't be narrower. */
const VIEW = {width: 447, height: 860};

/** How long a browser may take to start. */
const START = {timeout: 30_000, interval: 200};

/** The Debian packages of the programs. */
const PACKAGES = {WebKitWebDriver: 'webkit2gtk-driver', 'xvfb-run': 'xvfb', firefox: 'firefox-esr'};

function locate(program: keyof typeof PACKAGES): string {
    const path = findProgram(program);
    if (!path) {
        throw new Error(`There is no ${program}. On Debian, "apt-get install ${PACKAGES[program]}" installs it.`);
    }
    return path;
}

/** Starts a program. Returns a function that ends it together with the programs that it has started. */
function start(path: string, args: string[]): () => void {
    const {pid = 0} = spawn(path, args, {detached: true, stdio: 'ignore'});
    return () => process.kill(-pid);
}

async function findFreePort(): Promise<number> {
    const server = createServer().listen(0);
    await once(server, 'listening');
    const {port} = server.address() as AddressInfo;
    server.close();
    return port;
}

/** Starts the installed WebKit without a visible window. Throws if it is missing. */
export async function startWebKit(): Promise<Driver> {
    const port = await findFreePort();
    const end = start(locate('xvfb-run'), ['--auto-servernum', locate('WebKitWebDriver'), `--port=${port}`]);
    const send = async (path: string, body: object) => {
        const answer = await fetch(`http://127.0.0.1:${port}/session${path}`, {
            method: 'POST',
            body: JSON.stringify(body),
        });
        const {value} = await answer.json();
        if (!answer.ok) {
            throw new Error(value.message);
        }
        return value;
    };
    const {sessionId} = await vi.waitFor(() => send('', {capabilities: {}}), START);
    await send(`/${sessionId}/window/rect`, VIEW);
    return {
        open: url => send(`/${sessionId}/url`, {url}),
        evaluate: expression =>
            send(`/${sessionId}/execute/async`, {script: `${expression}.then(arguments[0])`, args: []}),
        perform: actions => send(`/${sessionId}/actions`, {actions}),
        close: end,
    };
}

/** Starts the installed Firefox without a visible window. Throws if it is missing. */
export async function startFirefox(): Promise<Driver> {
    const profile = mkdtempSync(join(tmpdir(), 'firefox-'));
    const end = start(locate('firefox'), ['--headless', '--profile', profile, '--remote-debugging-port=0']);
    // Firefox creates this file as soon as it accepts commands.
    const readPort = () => JSON.parse(readFileSync(join(profile, 'WebDriverBiDiServer.json'), 'utf8')).ws_port;
    const socket = new WebSocket(`ws://127.0.0.1:${await vi.waitFor(readPort, START)}/session`);
    await once(socket, 'open');
    // Commands are sent one after another, so the next message is the answer.
    const send = async (method: string, params: object) => {
        socket.send(JSON.stringify({id: 1, method, params}));
        const [message] = await once(socket, 'message');
        const {type, result, message: fault} = JSON.parse(String(message));
        if (type === 'error') {
            throw new Error(fault);
        }
        return result;
    };
    await send('session.new', {capabilities: {}});
    const {contexts} = await send('browsingContext.getTree', {});
    const [{context}] = contexts;
    await send('browsingContext.setViewport', {context, viewport: VIEW});
    return {
        open: url => send('browsingContext.navigate', {context, url, wait: 'complete'}),
        async evaluate(expression) {
            const {result, exceptionDetails} = await send('script.evaluate', {
                expression,
                target: {context},
                awaitPromise: true,
            });
            if (exceptionDetails) {
                throw new Error(exceptionDetails.text);
            }
            return result.value;
        },
        perform: actions => send('input.performActions', {context, actions}),
        close() {
            end();
            rmSync(profile, {recursive: true, force: true});
        },
    };
}
