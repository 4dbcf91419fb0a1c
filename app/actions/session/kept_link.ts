import {readTabText, writeTabText} from '@platform/tab_storage';

/*
 * The link that has opened this tab. The tab keeps it until the server has confirmed the session, because the user may
 * have to sign in first.
 */

const KEY = 'link';

/** Keeps a link for a user, or with an empty id, for whoever signs in next. */
export const keepLink = (userId: string, url: string): void => writeTabText(KEY, `${userId} ${url}`);

/** Returns the link that is kept for this user or for whoever signs in next, or an empty text. */
export function getKeptLink(userId: string): string {
    const [ownerId = '', url = ''] = readTabText(KEY).split(' ');
    return ownerId === '' || ownerId === userId ? url : '';
}

export const forgetLink = (): void => writeTabText(KEY, '');
