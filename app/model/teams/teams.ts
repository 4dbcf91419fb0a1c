import {General} from '@/model/general';
import {collator} from '@/utils/collation';
import type {TeamRecord} from './types';

type Compare = (a: TeamRecord, b: TeamRecord) => number;

/** Returns a function that compares two teams by display name and, if that is the same, by their name in URLs. */
export function sortTeamsWithLocale(locale: string = General.DEFAULT_LOCALE): Compare {
    const {compare} = collator(locale);
    return (a, b) =>
        a.display_name === b.display_name
            ? compare(a.name.toLowerCase(), b.name.toLowerCase())
            : compare(a.display_name.toLowerCase(), b.display_name.toLowerCase());
}

/** Sorts the teams in the order of `order`, a comma-separated list of ids. The others follow, sorted by name. */
export function sortTeamsByUserPreference(teams: readonly TeamRecord[], locale?: string, order = ''): TeamRecord[] {
    const ids = order.split(',').filter(Boolean);
    const place = ({id}: TeamRecord) => (ids.includes(id) ? ids.indexOf(id) : ids.length);
    const byName = sortTeamsWithLocale(locale);
    return teams.toSorted((a, b) => place(a) - place(b) || byName(a, b));
}
