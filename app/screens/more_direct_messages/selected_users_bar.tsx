/*
 * Shows the selected users as chips and, once enough are selected, a text about the places left.
 * It keeps no selection of its own: the parent passes the IDs in and changes them when `onRemove`
 * is called.
 */
import {ChosenChips} from '@/components/list/chosen_chips';
import {useText} from '@/i18n/use_text';
import {displayUsername} from '@/model/users/users';
import {useSelector} from '@/store/react';
import {getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import styles from './selected_users_bar.module.css';

interface Props {
    selectedIds: readonly string[];
    /** The number of selected users from which on the bar shows how many more can be added. */
    warnCount: number;
    /**
     * Counts only the IDs in `selectedIds`. A limit that includes the current user must be lowered
     * by one first.
     */
    maxCount: number;
    onRemove: (userId: string) => void;
}

/** The selected users, each with a button that removes them. */
export function SelectedUsersBar({selectedIds, warnCount, maxCount, onRemove}: Props) {
    const text = useText();
    const users = useSelector(getUsers);
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    // With a maximum of 7 and 5 selected users, 2 remain. The hint is visible then if `warnCount`
    // is 5 or less.
    const remaining = maxCount - selectedIds.length;

    const hint = () => {
        if (remaining <= 0) {
            return text('mobile.more_dms.cannot_add_more');
        }
        return remaining === 1 ? text('mobile.more_dms.one_more') : text('mobile.more_dms.add_more', {remaining});
    };

    return (
        <div className="column">
            <ChosenChips
                choices={selectedIds.map(value => ({text: displayUsername(users.get(value), nameDisplay), value}))}
                onRemove={onRemove}
                testID="more_direct_messages.selected"
            />
            {selectedIds.length >= warnCount && <p className={styles.hint}>{hint()}</p>}
        </div>
    );
}
