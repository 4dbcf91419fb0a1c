import {useEffect, useState} from 'react';
import type {ActionResult} from '@/actions/server_call';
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
import type {Thunk} from '@/store/store';

interface Options {
    /** The button in the top bar. Left out if the user may only view the list. */
    button?: TopBarButton;
    /** Called if the button is pressed without a selection. */
    onNobodySelected: () => void;
    /** Gets the usernames of the selected people. A search may hide their rows. */
    confirm?: (names: string) => Promise<boolean>;
    /** Resolves to the results in the order of the ids. */
    run: (userIds: readonly string[]) => Thunk<Promise<Array<ActionResult<unknown>>>>;
    /** Loads the list again if the action failed for some people. Its pages have changed for the others. */
    reload: () => void;
}

/**
 * Returns `selectedIds` and `toggle` for a list of people, and runs an action for the selected ones when the button in
 * the top bar is pressed. The screen then closes, unless the action failed for some people: these stay selected, and an
 * alert names them.
 */
export function useMemberSelection({button, onNobodySelected, confirm, run, reload}: Options) {
    const text = useText();
    const locale = useLocale();
    const dispatch = useDispatch();
    const {getState} = useStore();
    const componentId = useComponentId();
    const isMounted = useIsMounted();
    const [isTouched, setTouched] = useState(false);
    const [selectedIds, setSelectedIds] = useState<readonly string[]>([]);
    const [isRunning, setRunning] = useState(false);

    const {id, text: label, testID} = button ?? {};
    const enabled = isTouched && !isRunning;
    useEffect(() => {
        setButtons(componentId, {rightButtons: id ? [{id, text: label, testID, enabled}] : []});
    }, [componentId, id, label, testID, enabled]);

    const getNames = (userIds: readonly string[]): string => {
        const users = getUsers(getState());
        return joinList(
            userIds.map(userId => `@${users.get(userId)?.username}`),
            locale,
        );
    };

    const start = async () => {
        if (isRunning) {
            return;
        }
        if (!selectedIds.length) {
            onNobodySelected();
            return;
        }
        if (confirm && !(await confirm(getNames(selectedIds)))) {
            return;
        }
        setRunning(true);
        const results = await dispatch(run(selectedIds));
        const failures = selectedIds
            .map((userId, index) => ({userId, error: results[index]?.error}))
            .filter(({error}) => error);
        if (failures.length) {
            const failedIds = failures.map(({userId}) => userId);
            setSelectedIds(failedIds);
            setRunning(false);
            reload();
            Alert.alert(failureText(text, failures[0]?.error), getNames(failedIds));
        } else if (isMounted()) {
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
