/*
 * Runs the real program as a child process and checks that bad options and a taken port each end
 * it with exit code 1 and a single line on stderr. Every case goes through one helper, which waits
 * until the process has ended.
 */
import {spawn} from 'node:child_process';
import {createServer} from 'node:net';
import {text} from 'node:stream/consumers';
import {expect, test} from 'vitest';

async function start(args: string[], env = process.env) {
    const program = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts', ...args], {env});
    // Listens before stderr is awaited below, since a "close" event that fires earlier would be
    // missed and the promise would never settle.
    const code = new Promise(resolve => program.on('close', resolve));
    return {errorOutput: await text(program.stderr), code: await code};
}

test.concurrent.each<[name: string, args: string[], line: RegExp, env?: NodeJS.ProcessEnv]>([
    ['an unknown option', ['--colour', 'red'], /--colour.*npm start -- --help/],
    ['an option that npm consumed', ['8066'], /npm start -- --port 8066/, {npm_config_port: '8066'}],
    ['an invalid port', ['--port', 'many'], /--port takes a number/],
    ['an address without a scheme', ['--server', 'chat.example.org'], /--server takes an address/],
    ['a public address with a path', ['--url', 'https://example.org/chat'], /--url takes an address without a path/],
])('exits with one line on %s', async (_, args, line, env) => {
    const {errorOutput, code} = await start(args, {...process.env, ...env});
    // A stack trace would add lines and so fail the comparison with a one-element array.
    expect(errorOutput.trimEnd().split('\n')).toEqual([expect.stringMatching(line)]);
    expect(code).toBe(1);
});

test('exits with one line when the port is taken', async () => {
    const other = createServer();
    const port = await new Promise<string>(resolve => {
        // Port 0 lets the system pick a free port. The address equals the default of `--host`, so
        // the two collide.
        other.listen(0, '127.0.0.1', () => resolve(String(Object(other.address()).port)));
    });
    expect(await start(['--port', port])).toEqual({
        errorOutput: expect.stringMatching(/^Port \d+ is taken\..*\n$/),
        code: 1,
    });
    other.close();
});
