import {isIPv4, isIPv6} from 'node:net';
import {networkInterfaces} from 'node:os';

const isEveryAddress = (hostname: string) => hostname === '0.0.0.0' || hostname === '::';

/** Returns the URL for a browser on this machine: a server that listens on every address is opened as "localhost". */
export function localUrl(hostname: string, port: number): string {
    const name = isIPv6(hostname) ? `[${hostname}]` : hostname;
    return `http://${isEveryAddress(hostname) ? 'localhost' : name}:${port}`;
}

const networkAddresses = (): string[] =>
    Object.values(networkInterfaces())
        .flatMap(found => found ?? [])
        .filter(({family, internal}) => family === 'IPv4' && !internal)
        .map(({address}) => address);

/** Returns the URLs for phones in the same network, if the server listens on every address. Otherwise returns none. */
export const networkUrls = (hostname: string, port: number): string[] =>
    isEveryAddress(hostname) ? networkAddresses().map(address => localUrl(address, port)) : [];

/**
 * Returns the address for the media of a call: the one that the browser has connected to. For connections from this
 * machine or over IPv6, it is this machine's first IPv4 address in the network.
 */
export function getMediaAddress(localAddress: string): string {
    const address = localAddress.replace(/^::ffff:/, '');
    const isFromNetwork = isIPv4(address) && !address.startsWith('127.');
    return isFromNetwork ? address : (networkAddresses()[0] ?? '127.0.0.1');
}
