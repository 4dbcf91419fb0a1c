import {encodeMailAddress} from '@/model/links';
import type {UserRecord} from '@/model/users/types';

/** Makes a link one about a user. What users call themselves can't lead it elsewhere. */
export const fillInUser = (url: string, {email = '', username}: Pick<UserRecord, 'email' | 'username'>): string =>
    url.replace('{email}', () => encodeMailAddress(email)).replace('{username}', () => encodeURIComponent(username));
