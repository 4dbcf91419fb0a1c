import {encodeMailAddress} from '@/model/links';
import type {UserRecord} from '@/model/users/types';

/** Replaces "{email}" and "{username}" in a link. The values are encoded, so they can't change where it leads. */
export const fillInUser = (url: string, {email = '', username}: Pick<UserRecord, 'email' | 'username'>): string =>
    url.replace('{email}', () => encodeMailAddress(email)).replace('{username}', () => encodeURIComponent(username));
