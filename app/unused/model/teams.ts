import type {TeamRecord} from '@/model/teams/types';
import {byId, putAll} from '@/utils/records';

export const teamListToMap = (teams: TeamRecord[]): Record<string, TeamRecord> => putAll({}, teams, byId);
