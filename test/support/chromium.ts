import {execFileSync} from 'node:child_process';
import {accessSync, constants, existsSync} from 'node:fs';
import {delimiter, join} from 'node:path';
import {type Browser, chromium} from 'playwright-core';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

function find(): string | undefined {
    const folders = (process.env.PATH ?? '').split(delimiter);
    return [process.env.CHROMIUM_PATH, ...NAMES.flatMap(name => folders.map(folder => join(folder, name)))].find(
        path => {
            try {
                accessSync(path ?? '', constants.X_OK);
                return true;
            } catch {
                return false;
            }
        },
    );
}

/** The browser that the end-to-end tests drive. On Debian, root gets one that is missing. */
export function chromiumPath(): string {
    const found = find();
    if (found) {
        return found;
    }
    if (!existsSync('/etc/debian_version') || process.getuid?.() !== 0) {
        throw new Error('The end-to-end tests need Chromium: install it, or name its path in CHROMIUM_PATH.');
    }
    console.log('Installing Chromium …');
    execFileSync('apt-get', ['update', '-qq'], {stdio: 'inherit'});
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium'], {
        stdio: ['ignore', 'ignore', 'inherit'],
        env: {...process.env, DEBIAN_FRONTEND: 'noninteractive'},
    });
    const installed = find();
    if (!installed) {
        throw new Error('Chromium was installed, but is not on the PATH.');
    }
    return installed;
}

/**
 * Each new window prepares two pages for what the user may type into its address bar, which costs more than the app
 * itself does. The other names are those of playwright's own list that matter here: only the last list counts.
 */
const UNWANTED = [
    'WebUIOmniboxPopup',
    'WebUIOmniboxAimPopup',
    'AvoidUnnecessaryBeforeUnloadCheckSync',
    'DestroyProfileOnBrowserClose',
    'HttpsUpgrades',
    'PaintHolding',
];

/** For calls: a fake microphone that beeps, and connections on machines without a network. */
export const CALL_SWITCHES = ['--use-fake-device-for-media-stream', '--allow-loopback-in-peer-connection'];

export const launchChromium = (executablePath: string): Promise<Browser> =>
    chromium.launch({executablePath, args: [`--disable-features=${UNWANTED}`, ...CALL_SWITCHES]});
