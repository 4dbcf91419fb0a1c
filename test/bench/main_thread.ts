import {setTimeout as sleep} from 'node:timers/promises';
import type {CDPSession, Page} from 'playwright-core';

/** The time in which a page finishes its work for a small event, including writing to the storage. */
const WORK_TIME_MS = 500;
const MAX_WAIT_MS = 60_000;
/** The length of the intervals in which the page must be idle to count as settled. */
const IDLE_MS = 250;

export const median = (figures: readonly number[]): number =>
    figures.toSorted((a, b) => a - b)[figures.length >> 1] ?? Number.NaN;

/** Measures how long a page's main thread works, in milliseconds: on scripts, styles, layout and painting. */
export class MainThread {
    private constructor(private readonly devtools: CDPSession) {}

    static async of(page: Page): Promise<MainThread> {
        const devtools = await page.context().newCDPSession(page);
        // Measures the processor time of the thread, which doesn't depend on other programs.
        await devtools.send('Performance.enable', {timeDomain: 'threadTicks'});
        return new MainThread(devtools);
    }

    /** Simulates a processor that is slower by this factor. */
    async slowDown(rate: number): Promise<void> {
        await this.devtools.send('Emulation.setCPUThrottlingRate', {rate});
    }

    /** Returns the total work since the page was opened. */
    async total(): Promise<number> {
        const {metrics} = await this.devtools.send('Performance.getMetrics');
        return 1000 * (metrics.find(({name}) => name === 'TaskDuration')?.value ?? Number.NaN);
    }

    /** Waits until the page is idle. Returns its work until then, without its usual work while idle. */
    async settle(): Promise<number> {
        const costs: number[] = [];
        while (costs.length < 3 || costs.slice(-3).some(cost => cost > IDLE_MS / 2)) {
            costs.push(await this.measureOnce(() => undefined, IDLE_MS));
            if (costs.length * IDLE_MS > MAX_WAIT_MS) {
                throw new Error('The page does not come to rest.');
            }
        }
        const rest = median(costs.slice(-3));
        return costs.reduce((sum, cost) => sum + cost - rest, 0);
    }

    /**
     * Measures the work that an event causes: the median of several runs, without the usual work while idle. `trigger`
     * causes the event, and gets the number of the run. Three runs to warm up, from -3 to -1, don't count.
     */
    async measure(trigger: (run: number) => unknown, runs = 9): Promise<number> {
        const idle: number[] = [];
        const costs: number[] = [];
        // The first runs are slower, because the browser has not compiled the code yet.
        for (let run = -3; run < runs; run++) {
            const cost = await this.measureOnce(() => trigger(run));
            if (run >= 0) {
                costs.push(cost);
                idle.push(await this.measureOnce(() => undefined, IDLE_MS));
            }
        }
        return median(costs) - median(idle) * (WORK_TIME_MS / IDLE_MS);
    }

    private async measureOnce(work: () => unknown, duration = WORK_TIME_MS): Promise<number> {
        const before = await this.total();
        await work();
        await sleep(duration);
        return (await this.total()) - before;
    }
}
