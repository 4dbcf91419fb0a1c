import {useLayoutEffect, useMemo, useState} from 'react';
import type {TextAtCursor} from '@/model/completion';
import {useDispatch} from '@/store/react';
import type {ComposerPlace, Section, Source} from './source';

const NOTHING: Section[] = [];
const PAUSE = 200;

const pause = () => new Promise(resolve => setTimeout(resolve, PAUSE));

const hasItems = (sections: Section[]) => sections.some(({items}) => items.length > 0);

/** What the sources suggest. What they suggested last stays until they have something for what is written now. */
export function useSuggestions(
    sources: readonly Source[],
    {before, after}: TextAtCursor,
    {channelId, rootId}: ComposerPlace,
) {
    const dispatch = useDispatch();
    const [suggested, setSuggested] = useState(() => sources.map(() => NOTHING));
    // Looks before the page is drawn: afterwards, what the device knows would come a frame later.
    useLayoutEffect(() => {
        let isWanted = true;
        const place = {channelId, rootId};
        const show = (index: number, sections: Section[]) =>
            setSuggested(known => (known[index] === sections ? known : known.with(index, sections)));
        sources.forEach(async ({match, suggest}, index) => {
            const term = match({before, after}, place);
            if (term === null) {
                show(index, NOTHING);
                return;
            }
            for await (const sections of dispatch(suggest(term, place))) {
                if (isWanted) {
                    show(index, sections);
                    await pause();
                }
                if (!isWanted) {
                    return;
                }
            }
        });
        return () => {
            isWanted = false;
        };
    }, [dispatch, sources, before, after, channelId, rootId]);

    return useMemo(() => {
        const busy = sources.filter((_, index) => hasItems(suggested[index] ?? NOTHING));
        const alone = busy.find(({isExclusive}) => isExclusive);
        const heard = alone ? [alone] : busy;
        const [first] = heard;
        return {
            testID: first?.testID,
            completesOnEnter: Boolean(first?.completesOnEnter && first.match({before, after}, {channelId, rootId})),
            sections: heard.flatMap(source => suggested[sources.indexOf(source)] ?? NOTHING),
        };
    }, [sources, suggested, before, after, channelId, rootId]);
}
