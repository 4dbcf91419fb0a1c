/*
 * Turns the selected ids into chips labelled with display names, in the order of `selectedIds`. A
 * name that occurs more than once gets the username added, so that its chips can be told apart.
 */
import {ChosenChips} from '@/components/list/chosen_chips';
import {displayUsername} from '@/model/users/users';
import {useSelector} from '@/store/react';
import {getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';

interface Props {
    selectedIds: readonly string[];
    onRemove: (userId: string) => void;
    testID: string;
}

/** The selected users, each with a button that removes them. A search hides their rows. */
export function SelectedUsers({selectedIds, onRemove, testID}: Props) {
    const users = useSelector(getUsers);
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    const names = selectedIds.map(id => displayUsername(users.get(id), nameDisplay));
    const choices = selectedIds.map((value, index) => {
        const name = names[index] ?? '';
        // The two indexes differ only for a repeated name: in "Ann", "Bo", "Ann" they are 0 and 2
        // for "Ann", but both 1 for "Bo".
        const isUnique = names.indexOf(name) === names.lastIndexOf(name);
        return {text: isUnique ? name : `${name} @${users.get(value)?.username}`, value};
    });
    return <ChosenChips choices={choices} onRemove={onRemove} testID={testID} />;
}
