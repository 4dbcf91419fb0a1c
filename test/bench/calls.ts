/*
 * Measures how long Ada waits for sound after she taps to join a call. Ben's page starts the call
 * with an artificial tone and stays open, so the call goes on while Ada joins and leaves it again
 * and again. The tone never pauses, so silence on her side means that the connection is not ready
 * yet.
 */
import type {Locator} from 'playwright-core';
import {openDrawer} from '../support/drawer';
import type {Bench} from './bench';
import {median} from './main_thread';

/** Starts a call in Town Square with a participant who makes a continuous sound. */
async function startCall({open, enter}: Bench): Promise<void> {
    const {page} = await open({slowdown: 1});
    await enter(page, 'ben');
    await page.evaluate(() => {
        const context = new AudioContext();
        const tone = context.createOscillator();
        const microphone = context.createMediaStreamDestination();
        tone.connect(microphone);
        tone.start();
        // The replacement has to be in place before the call starts, because the app asks for the
        // microphone then.
        navigator.mediaDevices.getUserMedia = async () => microphone.stream;
    });
    await page.getByTestId('channel.nav_bar.title').click();
    await page.getByText('Start Call').click();
    await page.getByRole('button', {name: 'Mute'}).click();
}

/** Measures the milliseconds from the tap to the first received sound. */
const joinOnce = (join: Locator): Promise<number> =>
    join.evaluate(async (button: HTMLElement) => {
        let peer: RTCPeerConnection | undefined;
        // The app keeps its connection to itself, so the constructor is wrapped before the tap to
        // get hold of it.
        window.RTCPeerConnection = new Proxy(RTCPeerConnection, {
            construct(Own, [configuration]) {
                peer = new Own(configuration);
                return peer;
            },
        });
        const begun = performance.now();
        button.click();
        let loudness = 0;
        while (loudness === 0) {
            await new Promise(resolve => setTimeout(resolve, 5));
            // Until the app has made a connection, there are no reports to read. Reports without
            // audio energy count as 0, as does silence, so the loop ends with the first sound.
            for (const {totalAudioEnergy = 0} of (await peer?.getStats())?.values() ?? []) {
                loudness += totalAudioEnergy;
            }
        }
        return performance.now() - begun;
    });

/** Starts a call, joins it seven times, and returns the median of the milliseconds from the tap to the first sound. */
export async function joinCall(bench: Bench): Promise<number> {
    const {page, mainThread} = await bench.ada();
    await startCall(bench);
    await openDrawer(page);
    await page.getByPlaceholder('Find').fill('Town Square');
    await page.getByRole('navigation').getByText('Town Square').first().click();
    const join = page.getByTestId('join_call_bar').getByRole('button').first();
    const times: number[] = [];
    for (let run = 0; run < 7; run++) {
        await join.waitFor();
        // Work left from the previous run would otherwise count towards this one.
        await mainThread.settle();
        times.push(await joinOnce(join));
        await page.getByTestId('current_call_bar').getByRole('button').first().click();
        // Leaving brings back the bar with the join button, which the next run waits for.
        await page.getByTestId('leave').click();
    }
    return median(times);
}
