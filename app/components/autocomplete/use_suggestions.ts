import {useLayoutEffect, useMemo, useState} from 'react';
import type {TextAtCursor} from '@/model/completion';
import {useDispatch} from '@/store/react';
import type {ComposerPlace, Section, Source} from './source';

const NO_SECTIONS: Section[] = [];
const DEBOUNCE_MS = 200;

const pause = () => new Promise(resolve => setTimeout(resolve, DEBOUNCE_MS));

const hasItems = (sections: Section[]) => sections.some(({items}) => items.length > 0);

/**
 * Returns a record: `sections` has the suggestions of all sources, or only those of an exclusive one. `testID` is that
 * of the first source with suggestions, and `completesOnEnter` whether Enter chooses its first one. The previous
 * suggestions stay until the new ones arrive.
 */
export function useSuggestions(
    sources: readonly Source[],
    {before, after}: TextAtCursor,
    {channelId, rootId}: ComposerPlace,
) {
    const dispatch = useDispatch();
    const [suggested, setSuggested] = useState(() => sources.map(() => NO_SECTIONS));
    // A layout effect shows the stored suggestions one frame earlier.
    useLayoutEffect(() => {
        let isCurrent = true;
        const place = {channelId, rootId};
        const show = (index: number, sections: Section[]) =>
            setSuggested(known => (known[index] === sections ? known : known.with(index, sections)));
        sources.forEach(async ({match, suggest}, index) => {
            const term = match({before, after}, place);
            if (term === null) {
                show(index, NO_SECTIONS);
                return;
            }
            for await (const sections of dispatch(suggest(term, place))) {
                if (isCurrent) {
                    show(index, sections);
                    await pause();
                }
                if (!isCurrent) {
                    return;
                }
            }
        });
        return () => {
            isCurrent = false;
        };
    }, [dispatch, sources, before, after, channelId, rootId]);

    return useMemo(() => {
        const active = sources.filter((_, index) => hasItems(suggested[index] ?? NO_SECTIONS));
        const exclusive = active.find(({isExclusive}) => isExclusive);
        const shown = exclusive ? [exclusive] : active;
        const [first] = shown;
        return {
            testID: first?.testID,
            completesOnEnter: first?.completesOnEnter?.test(first.match({before, after}, {channelId, rootId}) ?? ''),
            sections: shown.flatMap(source => suggested[sources.indexOf(source)] ?? NO_SECTIONS),
        };
    }, [sources, suggested, before, after, channelId, rootId]);
}
