/** A GIF as the search service describes it. */
export interface GifRecord {
    gfyId?: string;
    width?: number;
    height?: number;
    [field: string]: unknown;
}

export interface GifTag {
    tag: string;
    gfycats: GifRecord[];
}

/** The results of one search text. */
export interface GifSearch {
    isFetching?: boolean;
    didInvalidate?: boolean;
    /** Ids of GIFs. */
    items?: string[];
    pages?: Record<string, string[]>;
    moreRemaining?: boolean;
    count?: number;
    found?: number;
    start?: number;
    currentPage?: number;
    cursor?: string;
    isEmpty?: boolean;
}
