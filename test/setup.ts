import {build} from 'vite';
import type {TestProject} from 'vitest/node';
import {getChromiumPath} from './support/chromium';

declare module 'vitest' {
    export interface ProvidedContext {
        chromium: string;
    }
}

/** Runs once before all end-to-end tests: finds the browser, and builds the app. */
export default async function setup(project: TestProject) {
    project.provide('chromium', getChromiumPath());
    // The test runner sets this to "test", which would give a development build.
    process.env.NODE_ENV = 'production';
    await build({logLevel: 'warn'});
}
