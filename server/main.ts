import {appInDevelopment, newlyBuiltApp} from './app_source';
import {startChatServer} from './chat/server';
import {findServer} from './find_server';
import {type Host, startHost, urlOf} from './host';
import {type Options, readOptions, UserError} from './options';
import {SAMPLE_LOGINS, SAMPLE_PASSWORD} from './sample/people';

const listenFaults = ({port, host}: Options): Record<string, string> => ({
    EADDRINUSE: `Port ${port} is taken. Choose another one with --port.`,
    EACCES: `Port ${port} needs more rights than you have. Choose another one with --port.`,
    EADDRNOTAVAIL: `This machine has no address "${host}".`,
    ENOTFOUND: `This machine has no address "${host}".`,
});

async function openHost(options: Options, server: string): Promise<Host> {
    const {port, host: hostname, dev} = options;
    try {
        return await startHost({server, port, hostname, app: dev ? appInDevelopment : newlyBuiltApp});
    } catch (error) {
        const fault = error instanceof Error && 'code' in error && listenFaults(options)[String(error.code)];
        throw fault ? new UserError(fault) : error;
    }
}

const SAMPLE_LINES = [
    '',
    `  Sign in with the password "${SAMPLE_PASSWORD}" as`,
    ...SAMPLE_LOGINS.map(({username, about}) => `    ${username.padEnd(8)} who ${about}`),
];

async function main(): Promise<void> {
    const options = readOptions(process.argv.slice(2));
    const {server: address, port, host: hostname} = options;
    const sample = address ? undefined : await startChatServer({content: 'sample', siteUrl: urlOf(hostname, port)});
    const server = sample?.url ?? (await findServer(address ?? ''));
    const host = await openHost(options, server);
    for (const signal of ['SIGINT', 'SIGTERM']) {
        process.once(signal, async () => {
            await Promise.all([host.close(), sample?.close()]);
            process.exit();
        });
    }
    console.info(
        [`\n  Corvantis: ${host.url}`, ...(sample ? SAMPLE_LINES : [`  Chat server: ${server}`]), ''].join('\n'),
    );
}

main().catch(error => {
    console.error(error instanceof UserError ? error.message : error);
    process.exit(1);
});
