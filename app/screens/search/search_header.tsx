/*
 * Draws what stands above the search results: a row for each modifier and, if there are any, the
 * recent searches with a button to remove each. It keeps no state. A press goes up through the
 * callbacks of `SearchHints`, which `Search` provides: a modifier is added to the text in the
 * search field, while a recent search is run again or forgotten.
 */
import {IconButton} from '@/components/kit/buttons/icon_button';
import {Row, SectionHeader} from '@/components/kit/rows/row';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import type {RecentSearch} from '@/model/search';
import styles from './search.module.css';

/** A word that filters the results, such as "from:". The title names its value. Without one, the value is a date. */
interface SearchModifier {
    /**
     * Handed to `onModifier` as it stands, colon included. It is also the key of the row, so it
     * must be unique.
     */
    value: string;
    title?: MessageId;
    description: MessageId;
}

/**
 * Only a hint for the reader, shown untranslated in the rows without a title: `on:`, `after:` and
 * `before:`.
 */
const DATE_FORMAT = 'YYYY-MM-DD';

/**
 * The rows appear in this order.
 */
const MODIFIERS: SearchModifier[] = [
    {
        value: 'from:',
        title: 'mobile.search.from_modifier_title',
        description: 'mobile.search.from_modifier_description',
    },
    {value: 'in:', title: 'mobile.search.in_modifier_title', description: 'mobile.search.in_modifier_description'},
    {value: 'on:', description: 'mobile.search.on_modifier_description'},
    {value: 'after:', description: 'mobile.search.after_modifier_description'},
    {value: 'before:', description: 'mobile.search.before_modifier_description'},
];

function SearchModifierRow({modifier, onPress}: {modifier: SearchModifier; onPress: () => void}) {
    const text = useText();
    const {value, title, description} = modifier;
    // The modifier is the same in all languages, so `lang` lets a screen reader pronounce it as
    // English within translated text. The test ID drops the last character, the colon: `from:`
    // becomes `search.from_section`.
    return (
        <Row
            title={
                <>
                    <span className="tag" lang="en">
                        {value}
                    </span>{' '}
                    {title ? text(title) : DATE_FORMAT}
                </>
            }
            description={text(description)}
            onPress={onPress}
            testID={`search.${value.slice(0, -1)}_section`}
        />
    );
}

interface RecentSearchRowProps {
    terms: string;
    onPress: () => void;
    onRemove: () => void;
}

function RecentSearchRow({terms, onPress, onRemove}: RecentSearchRowProps) {
    const text = useText();
    const testID = `search.recent_item.${terms}`;
    // The remove button is a sibling of the row, not a part of it, so pressing it does not also
    // repeat the search. Its label includes the terms, which tells the buttons of several searches
    // apart for a screen reader.
    return (
        <div className={styles.recent}>
            <Row title={terms} onPress={onPress} testID={testID} />
            <IconButton
                icon="close-circle-outline"
                label={`${text('mobile.search.remove')}: ${terms}`}
                onPress={onRemove}
                testID={`${testID}.remove.button`}
            />
        </div>
    );
}

export interface SearchHints {
    /**
     * No two entries may have the same `terms`, which serve as the keys of the rows.
     */
    recent: RecentSearch[];
    onModifier: (value: string) => void;
    /**
     * Gets the whole search and not just its terms, because repeating it also needs `isOrSearch`.
     */
    onRecent: (search: RecentSearch) => void;
    onRemove: (search: RecentSearch) => void;
}

/** The modifiers that filter the results, and the recent searches. */
export function SearchHeader({recent, onModifier, onRecent, onRemove}: SearchHints) {
    const text = useText();
    return (
        <div className="column">
            {MODIFIERS.map(modifier => (
                <SearchModifierRow
                    key={modifier.value}
                    modifier={modifier}
                    onPress={() => onModifier(modifier.value)}
                />
            ))}
            {recent.length > 0 && (
                <section className="group">
                    <SectionHeader>{text('mobile.search.recent_title')}</SectionHeader>
                    {recent.map(search => (
                        <RecentSearchRow
                            key={search.terms}
                            terms={search.terms}
                            onPress={() => onRecent(search)}
                            onRemove={() => onRemove(search)}
                        />
                    ))}
                </section>
            )}
        </div>
    );
}
