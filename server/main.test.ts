import {spawn} from 'node:child_process';
import {createServer} from 'node:net';
import {text} from 'node:stream/consumers';
import {expect, test, vi} from 'vitest';

/** Programs start slowly on a busy machine. */
vi.setConfig({testTimeout: 30_000});

async function start(args: string[], env = process.env) {
    const program = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts', ...args], {env});
    const code = new Promise(resolve => program.on('close', resolve));
    return {said: await text(program.stderr), code: await code};
}

test.concurrent.each<[name: string, args: string[], line: RegExp, env?: NodeJS.ProcessEnv]>([
    ['an unknown option', ['--colour', 'red'], /--colour.*npm start -- --help/],
    ['an option that npm took', ['8066'], /npm start -- --port 8066/, {npm_config_port: '8066'}],
    ['a port that is none', ['--port', 'many'], /--port takes a number/],
    ['an address without a scheme', ['--server', 'chat.example.org'], /--server takes an address/],
    ['a server that is not there', ['--server', 'http://127.0.0.1:1'], /Cannot reach http:\/\/127\.0\.0\.1:1/],
])('%s ends the program with one clear line', async (_, args, line, env) => {
    const {said, code} = await start(args, {...process.env, ...env});
    expect(said.trimEnd().split('\n')).toEqual([expect.stringMatching(line)]);
    expect(code).toBe(1);
});

test('so does a port that is taken', async () => {
    const other = createServer();
    const port = await new Promise<string>(resolve => {
        other.listen(0, 'localhost', () => resolve(String(Object(other.address()).port)));
    });
    expect(await start(['--port', port])).toEqual({said: expect.stringMatching(/^Port \d+ is taken\..*\n$/), code: 1});
    other.close();
});
