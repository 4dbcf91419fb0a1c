import type {IncomingHttpHeaders} from 'node:http';

type Headers = Pick<IncomingHttpHeaders, 'host' | 'origin'> & {'x-forwarded-host'?: string | string[]};

/** Whether one of this origin's own pages asks. Behind a proxy, only the name tells: the scheme may be another. */
export const isOwnPage = ({host, origin, 'x-forwarded-host': forwarded}: Headers): boolean =>
    origin !== undefined && origin.split('://')[1] === (forwarded ?? host);
