/*
 * Keeps a set of chosen people and runs one action per person when the top bar button is pressed.
 * A press passes through the checks in `start` in a fixed order: already running, nobody chosen,
 * not confirmed. The outcomes are then split: failures become the new selection and are named in
 * an alert, while full success closes the screen.
 */
import {useEffect, useState} from 'react';
import type {ActionResult, AsyncAction} from '@/actions/server_call';
import {useIsMounted} from '@/hooks/use_is_mounted';
import {joinList} from '@/i18n/join_list';
import {useLocale} from '@/i18n/locale_provider';
import {useText} from '@/i18n/use_text';
import {failureText} from '@/model/failure_text';
import {Alert} from '@/navigation/alert';
import {popTopScreen, setButtons} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {TopBarButton} from '@/navigation/types';
import {useDispatch, useStore} from '@/store/react';
import {getUsers} from '@/store/selectors/current';

interface Task {
    /** In the top bar; nothing for who may only look. */
    button?: TopBarButton;
    /** When the button is pressed and nobody is chosen. */
    onNobody: () => void;
    /**
     * Without it the task starts unasked. An answer of false leaves the selection as it is.
     */
    confirm?: () => Promise<boolean>;
    run: (userId: string) => AsyncAction<unknown>;
}

/** People chosen for a task that the server does one by one. Whom it refuses stay chosen, and are named. */
export function useMemberChoice({button, onNobody, confirm, run}: Task) {
    const text = useText();
    const locale = useLocale();
    const dispatch = useDispatch();
    const {getState} = useStore();
    const componentId = useComponentId();
    const isOpen = useIsMounted();
    // Stays true once somebody was toggled. Choosing one person and removing them again leaves the
    // button enabled with an empty selection, which is when `onNobody` is called.
    const [isTouched, setTouched] = useState(false);
    const [selectedIds, setSelectedIds] = useState<readonly string[]>([]);
    const [isRunning, setRunning] = useState(false);

    // Taken apart so that the effect depends on plain values, not on a button object that a caller
    // may create anew for each render.
    const {id, text: label, testID} = button ?? {};
    const enabled = isTouched && !isRunning;
    useEffect(() => {
        if (id) {
            setButtons(componentId, {rightButtons: [{id, text: label, testID, enabled}]});
        }
    }, [componentId, id, label, testID, enabled]);

    // The first error alone decides the title, but everyone who failed is named. The store is read
    // at this moment, after the actions have finished.
    const tellFailures = (failures: Array<{userId: string; error: unknown}>) => {
        const users = getUsers(getState());
        const names = failures.map(({userId}) => `@${users.get(userId)?.username}`);
        Alert.alert(failureText(text, failures[0]?.error), joinList(names, locale));
    };

    const start = async () => {
        if (isRunning) {
            return;
        }
        if (!selectedIds.length) {
            onNobody();
            return;
        }
        if (confirm && !(await confirm())) {
            return;
        }
        // Set only after the confirmation, so declining leaves the button enabled.
        setRunning(true);
        // The actions start together, and `Promise.all` keeps the order of the ids. If b fails out
        // of a, b and c, the selection becomes just b, and pressing again retries only that one.
        const results = await Promise.all(
            selectedIds.map(async userId => ({
                userId,
                error: ((await dispatch(run(userId))) as ActionResult<unknown>).error,
            })),
        );
        const failures = results.filter(({error}) => error);
        if (failures.length) {
            setSelectedIds(failures.map(({userId}) => userId));
            setRunning(false);
            tellFailures(failures);
        } else if (isOpen()) {
            // `isRunning` stays true here, as the screen is closing.
            popTopScreen(componentId);
        }
    };

    useTopBarButtons(pressed => {
        if (pressed === id) {
            start();
        }
    });

    const toggle = (userId: string) => {
        setTouched(true);
        setSelectedIds(ids => (ids.includes(userId) ? ids.filter(other => other !== userId) : [...ids, userId]));
    };

    return {selectedIds, toggle, isRunning};
}
