import {isIPv4, isIPv6} from 'node:net';
import {networkInterfaces} from 'node:os';

const isAnyAddress = (hostname: string) => hostname === '0.0.0.0' || hostname === '::';

/** What to type into a browser on this machine. */
export function urlOf(hostname: string, port: number): string {
    const name = isIPv6(hostname) ? `[${hostname}]` : hostname;
    return `http://${isAnyAddress(hostname) ? 'localhost' : name}:${port}`;
}

const networkAddresses = (): string[] =>
    Object.values(networkInterfaces())
        .flatMap(found => found ?? [])
        .filter(({family, internal}) => family === 'IPv4' && !internal)
        .map(({address}) => address);

/** What to type into a phone in the same network, when the host listens there. */
export const phoneUrlsOf = (hostname: string, port: number): string[] =>
    isAnyAddress(hostname) ? networkAddresses().map(address => urlOf(address, port)) : [];

/**
 * The address for the media of a call: the one that the browser has connected to. For connections from this machine, from
 * a browser or a proxy, it is the first address in the network.
 */
export function mediaAddress(localAddress: string): string {
    const address = localAddress.replace(/^::ffff:/, '');
    const isFromNetwork = isIPv4(address) && !address.startsWith('127.');
    return isFromNetwork ? address : (networkAddresses()[0] ?? '127.0.0.1');
}
