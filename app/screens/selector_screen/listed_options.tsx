import {SelectableRow} from '@/components/kit/rows/selectable_row';
import {ListSearch} from '@/components/list/list_search';
import {PagedList} from '@/components/list/paged_list';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import type {Choice} from '@/model/forms/fields';
import type {OptionsProps} from './options_props';

/**
 * A search field and the options that start with the typed term. With a `dataSource`, `getDynamicOptions` finds them
 * instead.
 */
export function ListedOptions({options = [], getDynamicOptions, selectedIds, onChoose, ...props}: OptionsProps) {
    const text = useText();
    const find = (typed: string) => async () => {
        const term = typed.toLowerCase();
        const {data = [], error} =
            props.dataSource && getDynamicOptions
                ? await getDynamicOptions(term)
                : {data: options.filter(option => option.text.toLowerCase().startsWith(term))};
        return error === undefined ? {data} : {error};
    };
    const list = usePagedSearch<Choice>({
        // There is only one page.
        getPage: page => (page === 0 ? find('') : async () => ({data: []})),
        search: find,
    });
    const {term, items, results = [], setTerm} = list;
    return (
        <>
            <ListSearch value={term} onChange={setTerm} testID="selector_screen.search_bar" />
            {props.children}
            <PagedList<Choice>
                list={list}
                data={[...(term ? results : items)]}
                canRefresh={false}
                shouldRenderSeparator={false}
                loadingText={text('mobile.loading_options')}
                testID="selector_screen.custom_list"
                renderItem={({item}) => (
                    <SelectableRow
                        selectable
                        selected={selectedIds.includes(item.value)}
                        onPress={() => onChoose(item)}
                        testID={`selector_screen.custom_list.option_item.${item.value}`}
                    >
                        <span className="row-text">{item.text}</span>
                    </SelectableRow>
                )}
            />
        </>
    );
}
