import {useLayoutEffect, useRef} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Chip} from '@/components/kit/buttons/button';
import {useText} from '@/i18n/use_text';
import type {Choice} from '@/model/forms/fields';
import {announce} from '@/navigation/announcer';
import styles from './chosen_chips.module.css';

interface Props {
    choices: readonly Choice[];
    onRemove: (value: string) => void;
    /** The prefix for the test id of each chip, which ends with the value. */
    testID: string;
}

/** The selected items of a list as chips. A press removes one. The chips scroll to a new one. */
export function ChosenChips({choices, onRemove, testID}: Props) {
    const t = useText();
    const list = useRef<HTMLUListElement>(null);
    const count = useRef(choices.length);
    useLayoutEffect(() => {
        if (choices.length > count.current) {
            list.current?.scrollTo({top: list.current.scrollHeight});
            // When the chosen row disappears with the search, screen readers have to hear that it was chosen.
            if (document.activeElement === document.body) {
                list.current?.querySelector<HTMLElement>('li:last-child > button')?.focus({preventScroll: true});
            } else if (document.activeElement?.matches('[type=search]')) {
                announce(choices.at(-1)?.text ?? '');
            }
        }
        count.current = choices.length;
    }, [choices]);
    return (
        choices.length > 0 && (
            <div className="column">
                <ul ref={list} className={styles.chips}>
                    {choices.map(({text, value}) => (
                        <li key={value} className={styles.chip}>
                            <Chip
                                aria-label={`${t('mobile.search.remove')}: ${text}`}
                                onPress={() => onRemove(value)}
                                testID={`${testID}.${value}`}
                            >
                                <span className="line">{text}</span>
                                <OrvicIcon name="close" className="icon-small" />
                            </Chip>
                        </li>
                    ))}
                </ul>
            </div>
        )
    );
}
