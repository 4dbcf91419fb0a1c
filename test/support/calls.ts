import type {Page} from 'playwright-core';

export interface Devices {
    peers: RTCPeerConnection[];
    microphones: MediaStreamTrack[];
}

/** Records the peer connections and microphones that the page opens from now on. */
export const recordDevices = (page: Page): Promise<void> =>
    page.evaluate(() => {
        const devices: Devices = {peers: [], microphones: []};
        Object.assign(window, devices);
        window.RTCPeerConnection = new Proxy(RTCPeerConnection, {
            construct(Own, [configuration]) {
                const peer = new Own(configuration);
                devices.peers.push(peer);
                return peer;
            },
        });
        navigator.mediaDevices.getUserMedia = new Proxy(navigator.mediaDevices.getUserMedia, {
            async apply(open, self, [constraints]) {
                const stream: MediaStream = await open.call(self, constraints);
                devices.microphones.push(...stream.getTracks());
                return stream;
            },
        });
    });

export async function startCall(page: Page): Promise<void> {
    await page.getByTestId('channel.nav_bar.title').click();
    await page.getByText('Start Call').click();
    await page.getByTestId('current_call_bar').waitFor();
}

export async function joinCall(page: Page): Promise<void> {
    await page.getByTestId('join_call_bar').getByRole('button').first().click();
    await page.getByTestId('current_call_bar').waitFor();
}

export const pressMute = (page: Page) => page.getByRole('button', {name: 'Mute'}).click();

/** Counts the voices that a page receives. Silence has packets as well, but no energy. */
export const countVoices = (page: Page): Promise<number> =>
    page.evaluate(async () => {
        const peer = (window as unknown as Devices).peers.at(-1);
        const reports = [...((await peer?.getStats())?.values() ?? [])];
        return reports.filter(({type, totalAudioEnergy}) => type === 'inbound-rtp' && totalAudioEnergy > 0.001).length;
    });

/** The states of all microphones that a page has opened. A muted one is "live". */
export const listMicrophones = (page: Page) =>
    page.evaluate(() =>
        (window as unknown as Devices).microphones.map(({readyState, enabled}) =>
            readyState === 'live' && enabled ? 'on' : readyState,
        ),
    );
