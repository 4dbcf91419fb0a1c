export interface RecentSearch {
    terms: string;
    isOrSearch?: boolean;
}

export interface SearchParams {
    terms: string;
    is_or_search?: boolean;
    include_deleted_channels?: boolean;
    /** In seconds. Dates in the terms are in this time zone. */
    time_zone_offset?: number;
    page?: number;
    per_page?: number;
}

/** The latest search in a team. `isEnd` says that all results are loaded. */
export interface CurrentSearch {
    params: SearchParams;
    isEnd: boolean;
}
