/*
 * Makes a browser context behave like a phone with touch input.
 */
import type {BrowserContextOptions} from 'playwright-core';

export const PHONE: BrowserContextOptions = {
    viewport: {width: 390, height: 844},
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'en',
};
