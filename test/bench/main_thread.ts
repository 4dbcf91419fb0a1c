import {setTimeout as sleep} from 'node:timers/promises';
import type {CDPSession, Page} from 'playwright-core';

/** How long a page has for what a small event leads to, writing to the device included. */
const AFTERMATH = 500;
const PATIENCE = 60_000;

export const median = (figures: readonly number[]): number =>
    figures.toSorted((a, b) => a - b)[figures.length >> 1] ?? Number.NaN;

/** What a page's main thread does, in milliseconds: scripts, styles, layout and painting alike. */
export class MainThread {
    private constructor(private readonly devtools: CDPSession) {}

    static async of(page: Page): Promise<MainThread> {
        const devtools = await page.context().newCDPSession(page);
        // Counts the thread's own time, whatever else the machine has to do.
        await devtools.send('Performance.enable', {timeDomain: 'threadTicks'});
        return new MainThread(devtools);
    }

    async slowDown(rate: number): Promise<void> {
        await this.devtools.send('Emulation.setCPUThrottlingRate', {rate});
    }

    /** All the work since the page was opened. */
    async total(): Promise<number> {
        const {metrics} = await this.devtools.send('Performance.getMetrics');
        return 1000 * (metrics.find(({name}) => name === 'TaskDuration')?.value ?? Number.NaN);
    }

    /** Waits until the page has had time to spare for a while. Gives what it did, less what it does at rest. */
    async settle(): Promise<number> {
        const costs: number[] = [];
        while (costs.length < 3 || costs.slice(-3).some(cost => cost > AFTERMATH / 2)) {
            costs.push(await this.costOnce(() => undefined));
            if (costs.length * AFTERMATH > PATIENCE) {
                throw new Error('The page does not come to rest.');
            }
        }
        const rest = median(costs.slice(-3));
        return costs.reduce((sum, cost) => sum + cost - rest, 0);
    }

    /** What one run of the work costs: the middle of several, less what the page does when nothing happens. */
    async cost(work: (run: number) => unknown, runs = 15): Promise<number> {
        const idle: number[] = [];
        const costs: number[] = [];
        // The first runs meet code that the browser has not compiled yet.
        for (let run = -3; run < runs; run++) {
            const cost = await this.costOnce(() => work(run));
            if (run >= 0) {
                costs.push(cost);
                idle.push(await this.costOnce(() => undefined));
            }
        }
        return median(costs) - median(idle);
    }

    private async costOnce(work: () => unknown): Promise<number> {
        const before = await this.total();
        await work();
        await sleep(AFTERMATH);
        return (await this.total()) - before;
    }
}
