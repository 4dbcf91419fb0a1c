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
    /** Whether the results are outdated. */
    didInvalidate?: boolean;
    /** Ids of GIFs. */
    items?: string[];
    /** Page number to the ids of its GIFs. */
    pages?: Record<string, string[]>;
    moreRemaining?: boolean;
    /** The number of GIFs in the last page. */
    count?: number;
    /** The number of GIFs in all pages. */
    found?: number;
    /** The position of the last page's first GIF. */
    start?: number;
    currentPage?: number;
    /** The service's key for the next page. */
    cursor?: string;
    isEmpty?: boolean;
}
