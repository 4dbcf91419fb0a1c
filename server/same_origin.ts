import type {IncomingHttpHeaders} from 'node:http';

type Headers = Pick<IncomingHttpHeaders, 'host' | 'origin'> & {'x-forwarded-host'?: string | string[]};

/**
 * Whether a request comes from a page of this origin. False without an "Origin" header. Compares only hosts, because
 * behind a proxy the scheme differs.
 */
export const isSameOrigin = ({host, origin, 'x-forwarded-host': forwarded}: Headers): boolean =>
    origin !== undefined && origin.split('://')[1] === (forwarded ?? host);
