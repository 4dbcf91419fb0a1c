import {General} from '@/model/general';
import {collator} from '@/utils/collation';
import type {TeamRecord} from './types';

type Compare = (a: TeamRecord, b: TeamRecord) => number;

/** By display name; teams of the same display name by the name in their address. */
export function sortTeamsWithLocale(locale: string = General.DEFAULT_LOCALE): Compare {
    const {compare} = collator(locale);
    return (a, b) =>
        a.display_name === b.display_name
            ? compare(a.name.toLowerCase(), b.name.toLowerCase())
            : compare(a.display_name.toLowerCase(), b.display_name.toLowerCase());
}

/** The teams that the user put in order come first; the order is a list of ids with commas between them. */
export function sortTeamsByUserPreference(teams: readonly TeamRecord[], locale?: string, order = ''): TeamRecord[] {
    const ids = order.split(',').filter(Boolean);
    const place = ({id}: TeamRecord) => (ids.includes(id) ? ids.indexOf(id) : ids.length);
    const byName = sortTeamsWithLocale(locale);
    return teams.toSorted((a, b) => place(a) - place(b) || byName(a, b));
}
