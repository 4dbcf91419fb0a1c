import {isIPv6} from 'node:net';
import {networkInterfaces} from 'node:os';

const isAnyAddress = (hostname: string) => hostname === '0.0.0.0' || hostname === '::';

/** What to type into a browser on this machine. */
export function urlOf(hostname: string, port: number): string {
    const name = isIPv6(hostname) ? `[${hostname}]` : hostname;
    return `http://${isAnyAddress(hostname) ? 'localhost' : name}:${port}`;
}

/** What to type into a phone in the same network, when the host listens there. */
export function phoneUrlsOf(hostname: string, port: number): string[] {
    const addresses = Object.values(networkInterfaces()).flatMap(found => found ?? []);
    const reachable = addresses.filter(({family, internal}) => family === 'IPv4' && !internal);
    return isAnyAddress(hostname) ? reachable.map(({address}) => urlOf(address, port)) : [];
}
