import {parseArgs} from 'node:util';

/** A fault that the user can mend: its message is all there is to say. */
export class UserError extends Error {}

export interface Options {
    /** A chat server elsewhere; the bundled one when it is missing. */
    server?: string;
    port: number;
    host: string;
    dev: boolean;
}

const DEFAULT_PORT = '8065';

export function readOptions(args: string[]): Options {
    const {server, port, host, dev} = parse(args);
    if (server !== undefined && !/^https?:\/\/[^/]/.test(server)) {
        throw new UserError(`--server takes an address such as https://chat.example.org, not "${server}".`);
    }
    const portNumber = Number(port);
    if (!Number.isInteger(portNumber) || portNumber < 1 || portNumber > 65535) {
        throw new UserError(`--port takes a number from 1 to 65535, not "${port}".`);
    }
    return {server, port: portNumber, host, dev};
}

function parse(args: string[]) {
    try {
        return parseArgs({
            args,
            options: {
                server: {type: 'string'},
                port: {type: 'string', default: DEFAULT_PORT},
                host: {type: 'string', default: 'localhost'},
                dev: {type: 'boolean', default: false},
            },
        }).values;
    } catch (error) {
        const [reason] = String(error instanceof Error ? error.message : error).split('. ');
        throw new UserError(`${reason}. Options: --server URL, --port NUMBER, --host NAME, --dev.`);
    }
}
