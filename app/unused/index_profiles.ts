import type {UserRecord} from '@/model/users/types';
import {byId, putAll} from '@/utils/records';

/** Indexes users by id. */
export const profileListToMap = (users: UserRecord[]): Record<string, UserRecord> => putAll({}, users, byId);

/** Another name of `profileListToMap`. */
export const generateUserProfilesById = profileListToMap;
