import {execFileSync} from 'node:child_process';
import {existsSync} from 'node:fs';
import {type Browser, chromium} from 'playwright-core';
import {findProgram} from './find_program';

const NAMES = [
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    'C:/Program Files/Google/Chrome/Application/chrome.exe',
];

function findChromium(): string | undefined {
    const {CHROMIUM_PATH = 'chromium'} = process.env;
    return findProgram(CHROMIUM_PATH, ...NAMES);
}

/** Returns the path of Chromium. If it is missing, installs it with apt as root on Debian, and throws elsewhere. */
export function getChromiumPath(): string {
    const found = findChromium();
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
    const installed = findChromium();
    if (!installed) {
        throw new Error('Chromium was installed, but is not on the PATH.');
    }
    return installed;
}

/**
 * The first two make each new window load pages for the address bar, which takes longer than the app. The third starts a
 * second process for each page, which is hardly ever used. The others are from playwright's own list, which this one replaces.
 */
const DISABLED_FEATURES = [
    'WebUIOmniboxPopup',
    'WebUIOmniboxAimPopup',
    'SpareRendererForSitePerProcess',
    'AvoidUnnecessaryBeforeUnloadCheckSync',
    'DestroyProfileOnBrowserClose',
    'HttpsUpgrades',
    'PaintHolding',
];

/** Chromium's options for a fake microphone that beeps, and for WebRTC connections on machines without a network. */
export const CALL_SWITCHES = ['--use-fake-device-for-media-stream', '--allow-loopback-in-peer-connection'];

/** Starts Chromium with the settings for end-to-end tests, including a fake microphone. */
export const launchChromium = (executablePath: string, switches: string[]): Promise<Browser> =>
    chromium.launch({
        executablePath,
        args: [`--disable-features=${DISABLED_FEATURES}`, ...CALL_SWITCHES, ...switches],
    });
