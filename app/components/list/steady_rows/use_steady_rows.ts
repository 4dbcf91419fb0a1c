import {afterFrame} from '@platform/frames';
import {type PointerEvent, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState} from 'react';
import type {VirtualizerHandle} from 'virtua';
import {useDidUpdate} from '@/hooks/use_did_update';
import type {ListSection} from '../custom_list';
import {keepRowsInView} from './keep_rows_in_view';

/** Long enough to aim at a row and press it. */
const CALM_MS = 3000;

/** How long changes can wait for such a pause. Messages may arrive every two seconds for hours. */
const MAX_OUTDATED_MS = 6000;

/**
 * Whether the list is in an open drawer, or in a docked sidebar below a menu. A drawer is inert while it begins to open, and
 * below a sheet. Nobody can aim at its rows then, so they move to the current order.
 */
const isFixed = (list: Element | null): boolean =>
    Boolean(list?.closest('[data-open]:not([inert]), [data-docked][inert]'));

/** A closed drawer is inert, and up to date when it opens. */
const isReachable = (list: Element | null): boolean => list !== null && !list.closest('[inert]');

/** The data of a `CustomList`: the ids of its rows, alone or in sections. */
type Rows = readonly (string | ListSection<string>)[];

/** Returns the ids of rows and section headers, in the order of their `data-index`. */
const getIds = (rows: Rows): string[] => rows.flatMap(row => (typeof row === 'string' ? row : [row.id, ...row.data]));

/**
 * For a list whose order changes when messages arrive. Otherwise, the user could press the wrong row, and write to the wrong
 * people. Rows keep their places
 * - while the list is in an open drawer
 * - while a menu covers a docked sidebar: when it closes, the open channel is often read at once
 * - while a mouse moves over it, and for three seconds after that. It can rest there for hours while the user writes.
 * - for a finger, until nothing has changed for three seconds. If changes go on for six seconds, the rows move with the next
 *   one: the user can't be aiming at a message that has only just arrived.
 *
 * A click shows the current order. `keep` returns the rows to show while they are held, and the current order if none were
 * shown. Returns the rows to show, the refs of their `CustomList`, the event handlers of its container, and `release`, which
 * shows the current order.
 */
export function useSteadyRows<T extends Rows>(current: T, keep: (shown: T | [], current: T) => T) {
    const list = useRef<HTMLDivElement>(null);
    const rowsRef = useRef<VirtualizerHandle>(null);
    /** Runs while a mouse holds the rows. For a finger, it runs after each change. */
    const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
    /** The time of the first change that a finger waits for, or 0. */
    const outdatedSince = useRef(0);
    const [{source, rows}, setShown] = useState(() => ({source: current, rows: keep([], current)}));
    const release = useCallback(() => setShown(({source}) => ({source, rows: keep([], source)})), [keep]);
    const endHold = () => {
        clearTimeout(timer.current);
        timer.current = undefined;
        outdatedSince.current = 0;
        if (!isFixed(list.current)) {
            release();
        }
    };
    const releaseLater = () => {
        clearTimeout(timer.current);
        timer.current = setTimeout(endHold, CALM_MS);
    };
    useEffect(() => () => clearTimeout(timer.current), []);

    // Also on a laptop with a touchscreen, where `pointer` is the mouse.
    const hasFinger = matchMedia('(any-pointer: coarse)').matches;
    if (source !== current) {
        const isHeld =
            isFixed(list.current) || ((timer.current !== undefined || hasFinger) && isReachable(list.current));
        setShown({source: current, rows: keep(isHeld ? rows : [], current)});
    }
    useDidUpdate(() => {
        if (hasFinger) {
            outdatedSince.current ||= Date.now();
            const isOverdue = Date.now() - outdatedSince.current > MAX_OUTDATED_MS;
            (isOverdue ? endHold : releaseLater)();
        }
    }, [current]);

    const ids = useMemo(() => getIds(rows), [rows]);
    const previousIds = useRef(ids);
    useLayoutEffect(() => {
        if (list.current && rowsRef.current) {
            keepRowsInView(previousIds.current, ids, list.current, rowsRef.current);
        }
        previousIds.current = ids;
    }, [ids]);

    const handlers = {
        onPointerMove: ({pointerType}: PointerEvent) => {
            if (pointerType === 'mouse') {
                // The mouse holds the rows for as long as it moves.
                outdatedSince.current = 0;
                releaseLater();
            }
        },
        onPointerLeave: ({pointerType}: PointerEvent) => pointerType === 'mouse' && endHold(),
        // By then, the list has what the click itself changes, such as an expanded category.
        onClick: () => afterFrame(release),
    };
    return {rows, list, rowsRef, handlers, release};
}
