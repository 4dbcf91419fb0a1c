/* `npm start`: starts the host, with the bundled chat server unless the options name another one. */

import {localUrl, networkUrls} from './addresses';
import {buildAndServe, serveSources} from './app_source';
import {checkRequirements} from './check_requirements';
import {connectToServer} from './connect_to_server';
import {type ChatBackend, type Host, startHost} from './host';
import {HELP, type Options, readOptions, UserError} from './options';
import {SAMPLE_LOGINS, SAMPLE_PASSWORD} from './sample/people';

/** The messages for errors of `listen`, by error code. */
function getListenErrors({port, host, dev}: Options): Record<string, string> {
    const advice = `Choose another one: ${dev ? 'npm run dev' : 'npm start'} -- --port`;
    return {
        EADDRINUSE: `Port ${port} is taken. ${advice} ${port === 65535 ? 8066 : port + 1}`,
        EACCES: `Port ${port} needs more rights than you have. ${advice} 8066`,
        EADDRNOTAVAIL: `This machine has no address "${host}".`,
        ENOTFOUND: `This machine has no address "${host}".`,
    };
}

/** Loads the bundled chat server only if it is used. It takes 30 MB, and its package `sharp` doesn't run everywhere. */
async function createBundledServer({url, port, host, calls}: Options): Promise<ChatBackend> {
    const {createChatService} = await import('./chat/server');
    return createChatService({content: 'sample', siteUrl: url, localUrl: localUrl(host, port), callAddress: calls});
}

async function startHostWithOptions(options: Options, server: ChatBackend): Promise<Host> {
    const {port, host: hostname, url: publicUrl, dev} = options;
    try {
        return await startHost({server, port, hostname, publicUrl, app: dev ? serveSources : buildAndServe});
    } catch (error) {
        const message = error instanceof Error && 'code' in error && getListenErrors(options)[String(error.code)];
        throw message ? new UserError(message) : error;
    }
}

const SAMPLE_LINES = [
    '',
    `  Sign in with the password "${SAMPLE_PASSWORD}" as`,
    ...SAMPLE_LOGINS.map(({username, about}) => `    ${username.padEnd(8)} who ${about}`),
];

const phoneLines = (urls: string[]) => [
    ...urls.map(url => `  On a phone: ${url}`),
    ...(urls.length ? ['  Phones install the app, notify and use the microphone only over https.'] : []),
];

/** How long running requests may take when the host ends. Service managers kill what takes much longer. */
const MAX_WAIT_MS = 10_000;

/** Ends the process at once with Ctrl-C. With SIGTERM, lets running requests finish first, unless it comes again. */
function endWithSignals(host: Host, {dev}: Options): void {
    const end = async () => {
        // In development, the next version is waiting.
        await host.close(dev ? 0 : MAX_WAIT_MS);
        process.exit();
    };
    process.once('SIGINT', () => process.exit());
    process.once('SIGTERM', end);
    // npm passes signals on to a shell, which then ends without telling this process.
    const {ppid} = process;
    if (process.env.npm_lifecycle_event) {
        const timer = setInterval(() => {
            if (process.ppid !== ppid) {
                clearInterval(timer);
                end();
            }
        }, 500);
    }
}

/** Goes on without a log when its reader has ended, such as journald or `tee`. Node would end the process. */
function surviveLostLog(): void {
    for (const stream of [process.stdout, process.stderr]) {
        stream.on('error', () => undefined);
    }
}

async function main(): Promise<void> {
    const options = readOptions(process.argv.slice(2));
    if (options.help) {
        console.info(HELP);
        return;
    }
    checkRequirements();
    const {server: address, url, port, host: hostname} = options;
    const server = await (address ? connectToServer(address) : createBundledServer(options));
    const host = await startHostWithOptions(options, server);
    endWithSignals(host, options);
    surviveLostLog();
    await host.ready;
    const details = address ? [`  Chat server: ${address}`] : SAMPLE_LINES;
    const addresses = url
        ? [`  Corvantis: ${url}`, `  For its proxy: ${host.url}`]
        : [`  Corvantis: ${host.url}`, ...phoneLines(networkUrls(hostname, port))];
    console.info(['', ...addresses, ...details, ''].join('\n'));
}

main().catch(error => {
    console.error(error instanceof UserError ? error.message : error);
    process.exit(1);
});
