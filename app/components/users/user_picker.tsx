import {type ReactNode, type Ref, useMemo} from 'react';
import {FLATLIST, SECTIONLIST} from '@/components/list/custom_list';
import {ListSearch} from '@/components/list/list_search';
import {PagedList} from '@/components/list/paged_list';
import type {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import type {UserRecord} from '@/model/users/types';
import {createProfilesSections, findUsers} from '@/model/users/user_lists';
import {UserListRow} from './user_list_row';
import styles from './user_picker.module.css';

interface Props {
    list: ReturnType<typeof usePagedSearch<UserRecord>>;
    /** By default, the loaded pages. */
    users?: readonly UserRecord[];
    isOffered?: (user: UserRecord) => boolean;
    selectedIds: readonly string[];
    /** Whether the rows have checkboxes. */
    selectable?: boolean;
    /** Whether the row of a user can be pressed. */
    isEnabled?: (user: UserRecord) => boolean;
    onPress?: (userId: string) => void;
    /** The prefix for the test ids. */
    testID: string;
    /** Shown between the search field and the list. */
    children?: ReactNode;
    searchField?: Ref<HTMLInputElement>;
}

const everyone = () => true;

/**
 * A searchable list to select users. `users` are shown without a search term, `isOffered` filters the results of a
 * search.
 */
export function UserPicker({
    list,
    users = list.items,
    isOffered = everyone,
    selectedIds,
    selectable = true,
    isEnabled = everyone,
    onPress,
    testID,
    children,
    searchField,
}: Props) {
    const text = useText();
    const {term, results = [], setTerm} = list;
    const choice = useMemo(
        () =>
            term
                ? ({listType: FLATLIST, canRefresh: false, data: findUsers(results, term).filter(isOffered)} as const)
                : ({listType: SECTIONLIST, data: createProfilesSections(users)} as const),
        [term, results, users, isOffered],
    );
    const press = (userId: string) => {
        onPress?.(userId);
        const focused = document.activeElement;
        if (focused instanceof HTMLInputElement) {
            // The next name replaces this one.
            focused.select();
        }
    };
    return (
        // A tap on a row leaves the focus in the search field, and with it the keyboard open.
        <main
            className={styles.screen}
            onMouseDown={event => event.target instanceof HTMLInputElement || event.preventDefault()}
            data-testid={`${testID}.screen`}
        >
            <ListSearch value={term} onChange={setTerm} testID={`${testID}.search_bar`} ref={searchField} />
            {children}
            <PagedList<UserRecord>
                {...choice}
                list={list}
                loadingText={text('mobile.loading_members')}
                skeleton="user"
                shouldRenderSeparator={false}
                focusable={!selectable}
                testID={`${testID}.custom_list`}
                renderItem={({id, item}) => (
                    <UserListRow
                        id={id}
                        selectable={selectable}
                        selected={selectedIds.includes(id)}
                        enabled={isEnabled(item)}
                        onPress={press}
                        testID={`${testID}.custom_list.user_item`}
                    />
                )}
            />
        </main>
    );
}
