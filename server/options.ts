import {isIPv4} from 'node:net';
import {parseArgs} from 'node:util';

/** An error that the user can fix. The program prints its message without a stack. */
export class UserError extends Error {}

export interface Options {
    /** The URL of another chat server. Undefined for the bundled one. */
    server?: string;
    /** The origin at which users open the app. Undefined if each request's headers tell it. */
    url?: string;
    port: number;
    host: string;
    /** Serves the app from its sources, and reloads the page when they change. */
    dev: boolean;
    /** The address to which browsers send the media of calls. Undefined for this machine's own. */
    calls?: string;
    /** Prints `HELP` instead of starting. */
    help: boolean;
}

const OPTIONS = {
    port: {type: 'string', default: '8065', value: 'NUMBER', about: 'the port to listen on (default: 8065)'},
    host: {
        type: 'string',
        default: '127.0.0.1',
        value: 'NAME',
        about: 'the address to listen on (default: 127.0.0.1, for this machine alone); 0.0.0.0 lets phones in',
    },
    server: {
        type: 'string',
        value: 'URL',
        about: 'the chat server to serve the app for (default: a bundled one with sample content)',
    },
    url: {
        type: 'string',
        value: 'URL',
        about: 'the address at which users open the app, if a proxy is in front: https://chat.example.org',
    },
    calls: {
        type: 'string',
        value: 'ADDRESS',
        about: 'the IPv4 address at which phones reach this machine for calls (default: its own)',
    },
    dev: {type: 'boolean', default: false, value: '', about: 'reload the page when its sources change'},
    help: {type: 'boolean', default: false, value: '', about: 'show this help'},
} as const;

const optionLines = Object.entries(OPTIONS).map(
    ([name, {value, about}]) => `  ${`--${name} ${value}`.padEnd(15)}  ${about}`,
);

export const HELP = ['', '  npm start -- [options]', '', ...optionLines, ''].join('\n');

const EXAMPLE = 'npm start -- --port 8066';

/** npm consumes options before the "--", as in `npm start --port 8066`, and passes them on only in the environment. */
function refuseOptionsOfNpm(): void {
    const taken = ['port', 'host', 'server', 'url', 'calls'].find(name => process.env[`npm_config_${name}`]);
    if (taken) {
        const advice = `Options go behind "--" (in PowerShell, with quotes around it): ${EXAMPLE}`;
        throw new UserError(`npm kept --${taken} for itself. ${advice}`);
    }
}

/** Parses the options of `npm start`. Throws a `UserError` if one is unknown or invalid, or if npm has consumed it. */
export function readOptions(args: string[]): Options {
    refuseOptionsOfNpm();
    const {server, url, port, ...others} = parse(args);
    if (server !== undefined && !/^https?:\/\/[^/]/.test(server)) {
        throw new UserError(`--server takes an address such as https://chat.example.org, not "${server}".`);
    }
    if (url !== undefined && !(/^https?:\/\/[^/?#]+\/?$/.test(url) && URL.canParse(url))) {
        throw new UserError(`--url takes an address without a path, such as https://chat.example.org, not "${url}".`);
    }
    if (others.calls !== undefined && !isIPv4(others.calls)) {
        throw new UserError(`--calls takes an address such as 203.0.113.7, not "${others.calls}".`);
    }
    const portNumber = Number(port);
    if (!Number.isInteger(portNumber) || portNumber < 1 || portNumber > 65535) {
        throw new UserError(`--port takes a number from 1 to 65535, not "${port}".`);
    }
    return {server, url: url && new URL(url).origin, port: portNumber, ...others};
}

function parse(args: string[]) {
    try {
        return parseArgs({args, options: OPTIONS}).values;
    } catch (error) {
        const [reason] = String(error instanceof Error ? error.message : error).split('. ');
        throw new UserError(`${reason}. "npm start -- --help" lists the options; one is given so: ${EXAMPLE}`);
    }
}
