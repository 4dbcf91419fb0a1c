import {useLayoutEffect, useMemo, useState} from 'react';
import type {TextAtCursor} from '@/model/completion';
import {useDispatch} from '@/store/react';
import type {MessagePlace, Section, Source} from './source';

const NO_SECTIONS: Section[] = [];
const DEBOUNCE_MS = 200;

const hasItems = (sections: Section[]) => sections.some(({items}) => items.length > 0);

/**
 * Returns a record: `sections` has the suggestions of all sources, but none after those of an exclusive one. `testID`
 * is that of the first source with suggestions, and `completesOnEnter` whether Enter chooses its first one. The
 * previous suggestions stay until the new ones arrive.
 */
export function useSuggestions(
    sources: readonly Source[],
    {before, after}: TextAtCursor,
    {channelId, rootId}: MessagePlace,
) {
    const dispatch = useDispatch();
    const [suggested, setSuggested] = useState(() => sources.map(() => NO_SECTIONS));
    // A layout effect shows the stored suggestions one frame earlier.
    useLayoutEffect(() => {
        let isCurrent = true;
        const typingEnd = new Promise<void>(resolve => {
            setTimeout(() => isCurrent && resolve(), DEBOUNCE_MS);
        });
        const place = {channelId, rootId};
        const show = (index: number, sections: Section[]) =>
            setSuggested(known => (known[index] === sections ? known : known.with(index, sections)));
        /** Resolves to whether the source has suggestions. */
        const load = async ({match, suggest}: Source, index: number): Promise<boolean> => {
            const term = match({before, after}, place);
            let latest = NO_SECTIONS;
            if (term === null) {
                show(index, latest);
                return false;
            }
            for await (latest of dispatch(suggest(term, place, typingEnd))) {
                if (!isCurrent) {
                    break;
                }
                show(index, latest);
            }
            return hasItems(latest);
        };
        const loadAll = async () => {
            let isHidden = false;
            for (const [index, source] of sources.entries()) {
                if (!isCurrent) {
                    return;
                }
                if (isHidden) {
                    show(index, NO_SECTIONS);
                } else {
                    const found = load(source, index);
                    isHidden = source.isExclusive === true && (await found);
                }
            }
        };
        loadAll();
        return () => {
            isCurrent = false;
        };
    }, [dispatch, sources, before, after, channelId, rootId]);

    return useMemo(() => {
        const shown = sources.filter((_, index) => hasItems(suggested[index] ?? NO_SECTIONS));
        const [first] = shown;
        return {
            testID: first?.testID,
            completesOnEnter: first?.completesOnEnter?.test(first.match({before, after}, {channelId, rootId}) ?? ''),
            sections: shown.flatMap(source => suggested[sources.indexOf(source)] ?? NO_SECTIONS),
        };
    }, [sources, suggested, before, after, channelId, rootId]);
}
