import {IconButton} from '@/components/kit/buttons/icon_button';
import {Row, SectionHeader} from '@/components/kit/rows/row';
import {useSinglePress} from '@/hooks/use_single_press';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import type {RecentSearch} from '@/model/search';
import styles from './search.module.css';

const DATE = 'YYYY-MM-DD';

const MODIFIERS: Array<{value: string; title?: MessageId; description: MessageId}> = [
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

export interface SearchHints {
    recent: RecentSearch[];
    onModifier: (value: string) => void;
    onRecent: (search: RecentSearch) => void;
    onRemove: (search: RecentSearch) => void;
}

/** What can be searched for: words that narrow a search, and what was searched for before. */
export function SearchHeader({recent, onModifier, onRecent, onRemove}: SearchHints) {
    const text = useText();
    const press = useSinglePress();
    return (
        <>
            {MODIFIERS.map(({value, title, description}) => (
                <Row
                    key={value}
                    title={
                        <>
                            <span className="tag">{value}</span> {title ? text(title) : DATE}
                        </>
                    }
                    description={text(description)}
                    onPress={() => press(() => onModifier(value))}
                    testID={`search.${value.slice(0, -1)}_section`}
                />
            ))}
            {recent.length > 0 && (
                <section className="group">
                    <SectionHeader>{text('mobile.search.recent_title')}</SectionHeader>
                    {recent.map(search => (
                        <div key={search.terms} className={styles.recent}>
                            <Row
                                title={search.terms}
                                onPress={() => onRecent(search)}
                                testID={`search.recent_item.${search.terms}`}
                            />
                            <IconButton
                                icon="close-circle-outline"
                                label={text('mobile.search.remove')}
                                onPress={() => onRemove(search)}
                                testID={`search.recent_item.${search.terms}.remove.button`}
                            />
                        </div>
                    ))}
                </section>
            )}
        </>
    );
}
