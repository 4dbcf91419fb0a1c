import {getProfiles, searchProfiles} from '@/actions/users/profiles';
import {UserPicker} from '@/components/users/user_picker';
import {usePagedSearch} from '@/hooks/use_paged_search';
import type {UserRecord} from '@/model/users/types';
import {useStore} from '@/store/react';
import {getDisplayName} from '@/store/selectors/users/users';
import type {OptionsProps} from './options_props';

/** A searchable list of all users of the server, with `children` below the search field. */
export function UserOptions({selectedIds, onChoose, children}: OptionsProps) {
    const {getState} = useStore();
    const list = usePagedSearch<UserRecord>({
        getPage: getProfiles,
        search: term => searchProfiles(term.toLowerCase()),
    });
    const choose = (value: string) => {
        const state = getState();
        onChoose({text: getDisplayName(state, value), value});
    };
    return (
        <UserPicker list={list} selectedIds={selectedIds} onPress={choose} testID="selector_screen">
            {children}
        </UserPicker>
    );
}
