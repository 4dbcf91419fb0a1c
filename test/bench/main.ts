/*
 * Runs the chosen measurements one after another on a single bench and prints each figure beside
 * its goal. Unknown names throw before the bench opens, and the bench closes even when a
 * measurement fails.
 */
import {openBench} from './bench';
import {type Measurement, measurements} from './measurements';

/** Returns the measurements that the command line names, or all of them. */
function getMeasurements(names: string[]): Array<[string, Measurement]> {
    const unknown = names.filter(name => !Object.hasOwn(measurements, name));
    if (unknown.length) {
        throw new Error(`There is no ${unknown.join(', ')}. Choose from: ${Object.keys(measurements).join(', ')}.`);
    }
    return Object.entries(measurements).filter(([name]) => !names.length || names.includes(name));
}

const chosen = getMeasurements(process.argv.slice(2));
const bench = await openBench();
try {
    for (const [name, {what, toReach, unit = 'ms', measure}] of chosen) {
        const figure = await measure(bench);
        // Compares the unrounded figure: 0.14 against a goal of 0.1 fails, though it prints as
        // 0.1.
        const verdict = figure <= toReach ? '✓' : '✗';
        console.log(
            `${verdict} ${name.padEnd(12)} ${figure.toFixed(1).padStart(8)} ${unit}, to reach ${toReach}: ${what}`,
        );
    }
} finally {
    await bench.close();
}
