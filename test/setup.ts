import {build} from 'vite';
import type {TestProject} from 'vitest/node';
import {chromiumPath} from './support/chromium';

declare module 'vitest' {
    export interface ProvidedContext {
        chromium: string;
    }
}

/** Once for all end-to-end tests: a browser, and the app as users get it. */
export default async function setup(project: TestProject) {
    project.provide('chromium', chromiumPath());
    // The build follows it, and the test runner has set it to its own purposes.
    process.env.NODE_ENV = 'production';
    await build({logLevel: 'warn'});
}
