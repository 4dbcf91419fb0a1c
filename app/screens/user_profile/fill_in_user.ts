import {encodeMailAddress} from '@/model/links';
import type {UserRecord} from '@/model/users/types';

/** Inserts the email and username into a link. Both are encoded, so that they can't change where the link leads. */
export const fillInUser = (url: string, {email = '', username}: Pick<UserRecord, 'email' | 'username'>): string =>
    url.replace('{email}', () => encodeMailAddress(email)).replace('{username}', () => encodeURIComponent(username));
