import {signal} from './emitter';
import {latestOnly} from './latest_only';

type Answer<T> = {data: T; error?: undefined} | {data?: undefined; error: unknown};

export interface PagedSource<T> {
    /** Pages are counted from 0; the first one without content is the last. */
    fetchPage: (page: number) => Promise<Answer<readonly T[]>>;
    search?: (term: string) => Promise<Answer<readonly T[]>>;
}

export interface PagedSearchState<T> {
    /** Of all pages so far, in their order. */
    items: readonly T[];
    term: string;
    /** What was found for the term; nothing while the answer is awaited. */
    results?: readonly T[];
    loading: boolean;
    refreshing: boolean;
    /** Why the last page or search is missing, until it is asked for again. */
    error?: unknown;
    /** Whether there are no more pages. */
    isComplete: boolean;
}

/** How long the user has to stop typing before the server is asked. */
export const SEARCH_PAUSE = 100;

const BLANK = {items: [], term: '', loading: false, refreshing: false, isComplete: false};

/**
 * A list that comes page by page, or for a term all at once. There is one request for a page at a time, a page that
 * failed is asked for again, and only the answer to the latest term counts.
 */
export class PagedSearch<T> {
    private state: PagedSearchState<T> = BLANK;
    private readonly changed = signal();
    private readonly latestTerm = latestOnly();
    private readonly latestList = latestOnly();
    private page = 0;
    private isFetching = false;
    private pause?: ReturnType<typeof setTimeout>;

    constructor(private readonly getSource: () => PagedSource<T>) {}

    getState = (): PagedSearchState<T> => this.state;

    subscribe = this.changed.listen;

    /** For a list that nears its end. It does not insist where a page failed: that is for the user to decide. */
    loadMore = (): void => {
        if (!this.isFetching && !this.state.isComplete && !this.state.term && this.state.error === undefined) {
            this.fetch(this.latestList(), this.page);
        }
    };

    /** Begins anew. What is there stays until the first page has come. */
    refresh = (): void => {
        this.change({refreshing: true});
        this.fetch(this.latestList(), 0);
    };

    retry = (): void => {
        this.change({error: undefined});
        if (this.state.term) {
            this.find(this.state.term);
        } else {
            this.loadMore();
        }
    };

    setTerm = (term: string): void => {
        clearTimeout(this.pause);
        this.latestTerm();
        const isBlank = !term.trim();
        this.change({
            term,
            results: isBlank ? undefined : this.state.results,
            loading: !isBlank || this.isFetching,
            error: undefined,
        });
        if (isBlank) {
            this.loadMore();
        } else {
            this.pause = setTimeout(() => this.find(term), SEARCH_PAUSE);
        }
    };

    private async fetch(isLatest: () => boolean, page: number) {
        this.isFetching = true;
        this.change({loading: true, error: undefined});
        const {data, error} = await this.getSource().fetchPage(page);
        if (!isLatest()) {
            return;
        }
        this.isFetching = false;
        const ended = {refreshing: false, loading: this.state.term !== '' && this.state.loading};
        if (!data) {
            // Whoever is searching learns of it when the list is wanted again.
            this.change({...ended, error: this.state.term ? this.state.error : error});
            return;
        }
        this.page = page + 1;
        const items = page === 0 ? data : [...this.state.items, ...data];
        this.change({...ended, items, isComplete: data.length === 0});
    }

    private async find(term: string) {
        const isLatest = this.latestTerm();
        this.change({loading: true});
        const {data, error} = (await this.getSource().search?.(term)) ?? {data: []};
        if (isLatest()) {
            this.change({loading: this.isFetching, results: data ?? this.state.results, error});
        }
    }

    private change(change: Partial<PagedSearchState<T>>) {
        this.state = {...this.state, ...change};
        this.changed.tell();
    }
}
