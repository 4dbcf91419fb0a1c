interface Section {
    id: string;
    data: unknown[];
    /** Left out while it has no rows. */
    isOptional?: boolean;
}

/**
 * Returns the current sections with the shown rows in their places. New rows follow those of their section, and rows that
 * are in no section any more disappear.
 */
export function keepPlaces<S extends Section>(
    shown: readonly S[],
    current: readonly S[],
    idOf: (row: S['data'][number]) => string,
): S[] {
    const rows = new Map(current.flatMap(({data}) => data.map(row => [idOf(row), row] as const)));
    const places = new Map(shown.map(({id, data}) => [id, data.flatMap(row => rows.get(idOf(row)) ?? [])]));
    const placed = new Set(current.flatMap(({id}) => places.get(id)?.map(idOf) ?? []));
    return current
        .map(section => ({
            ...section,
            data: [...(places.get(section.id) ?? []), ...section.data.filter(row => !placed.has(idOf(row)))],
        }))
        .filter(({data, isOptional}) => data.length > 0 || !isOptional);
}
