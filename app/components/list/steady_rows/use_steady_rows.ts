import {useLayoutEffect, useMemo, useRef} from 'react';
import type {VirtualizerHandle} from 'virtua';
import type {ListSection} from '../custom_list';
import {keepRowsInView} from './keep_rows_in_view';
import {useAimedTaps} from './use_aimed_taps';
import {useHeldRows} from './use_held_rows';

/** The data of a `CustomList`: the ids of its rows, alone or in sections. */
type Rows = readonly (string | ListSection<string>)[];

/** Returns the ids of rows and section headers, in the order of their `data-index`. */
const getIds = (rows: Rows): string[] => rows.flatMap(row => (typeof row === 'string' ? row : [row.id, ...row.data]));

/**
 * For a list whose rows move when messages arrive. Lets taps and clicks hit the row at which they were aimed. Otherwise,
 * the user could write to the wrong people. Returns the rows to show, the refs of their `CustomList`, and the event
 * handlers of its container.
 */
export function useSteadyRows<T extends Rows>(currentRows: T) {
    const list = useRef<HTMLDivElement>(null);
    const rowsRef = useRef<VirtualizerHandle>(null);
    const currentIds = useMemo(() => getIds(currentRows), [currentRows]);
    const {rows, ids, handlers} = useHeldRows(currentRows, currentIds, list);
    const previousIds = useRef(ids);
    useLayoutEffect(() => {
        keepRowsInView(previousIds.current, ids, list.current, rowsRef.current);
        previousIds.current = ids;
    }, [ids]);
    useAimedTaps(ids, list);
    return {rows, list, rowsRef, handlers};
}
