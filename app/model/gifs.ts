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

export interface GifSearch {
    isFetching?: boolean;
    didInvalidate?: boolean;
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

export interface GifState {
    app: Record<string, unknown>;
    categories: {
        isFetching?: boolean;
        cursor?: string;
        hasMore?: boolean;
        tagsList?: Array<{tagName: string; gfyId: string}>;
        tagsDict?: Record<string, true>;
    };
    search: {
        searchText?: string;
        searchBarText?: string;
        scrollPosition?: number;
        priorLocation?: unknown;
        resultsByTerm?: Record<string, GifSearch>;
    };
    cache: {gifs?: Record<string, GifRecord>; updating?: boolean; [field: string]: unknown};
}
