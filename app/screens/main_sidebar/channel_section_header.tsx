/*
 * Renders the header above a section of channels. The name is a button only where there is a
 * category to collapse, and pressing it dispatches the opposite of the current state. The plus
 * button hands the section's action and category and the user's permissions to `addChannels`,
 * which opens the right screen or menu.
 */
import {setCategoryCollapsed} from '@/actions/sidebar/collapse_category';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {useText} from '@/i18n/use_text';
import {useDispatch, useSelector} from '@/store/react';
import {sameFields} from '@/utils/records';
import {addChannels} from './add_channels';
import {getChannelPermissions} from './channel_permissions';
import styles from './channel_section_header.module.css';
import type {ChannelSection} from './sidebar_sections';

/** The title of a section, which collapses or expands a category when pressed, and the button that adds channels. */
export function ChannelSectionHeader({title, data, addAction, category}: ChannelSection) {
    const text = useText();
    const dispatch = useDispatch();
    const permissions = useSelector(getChannelPermissions, sameFields);
    // A title is either the id of a message to translate or an object with finished text.
    const name = typeof title === 'string' ? text(title) : title.text;
    // A category without rows in `data` keeps its toggle as long as it is not marked empty, so
    // that a collapsed one can be expanded again. The label of the plus button includes the
    // section's name, which tells several such buttons apart in a screen reader.
    return (
        <h2 className={`heading ${styles.header}`}>
            {category && (data.length > 0 || !category.isEmpty) ? (
                <button
                    type="button"
                    className={styles.name}
                    aria-expanded={!category.collapsed}
                    onClick={() => dispatch(setCategoryCollapsed(category.id, !category.collapsed))}
                >
                    <OrvicIcon name={category.collapsed ? 'chevron-right' : 'chevron-down'} className="icon-small" />
                    <span className="line">{name}</span>
                </button>
            ) : (
                <span className={styles.name}>
                    <span className="line">{name}</span>
                </span>
            )}
            {addAction && (
                <IconButton
                    icon="plus"
                    className={styles.add}
                    label={`${text('sidebar.add_channels')}: ${name}`}
                    onPress={() => addChannels(addAction, category, permissions, text)}
                />
            )}
        </h2>
    );
}
