/*
 * Shows the channels as one flat list of buttons, without the headers of their sections. The list
 * reads the ordered ids and the unread ones from the store, and each row looks up its own name and
 * whether it is the current channel. Pressing a row dispatches the switch to that channel and
 * closes the side menu without waiting for the switch to finish.
 */
import {useDispatch, useSelector} from 'react-redux';
import {handleSelectChannel} from '@/actions/channels/channel_switching';
import {closeMainSideMenu} from '@/navigation/helpers';
import {getChannel} from '@/store/selectors/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getOrderedChannelIds} from '@/store/selectors/sidebar';
import {getUnreadChannelIds} from '@/store/selectors/unreads';
import type {GlobalState} from '@/store/state';
import type {AppDispatch} from '@/store/store';
import {createStyleSheet} from '@/styles/style_sheet';

/**
 * `minHeight: 0` lets the list shrink below the height of its content inside a flex container,
 * without which it would grow instead of scrolling. The bottom padding keeps the last row clear of
 * the screen's inset.
 */
const styles = createStyleSheet({
    list: {flex: 1, minHeight: 0, padding: '8px 0 var(--inset-bottom)', overflowY: 'auto'},
    row: {
        display: 'block',
        width: '100%',
        minHeight: 48,
        padding: '12px 20px',
        overflow: 'hidden',
        textOverflow: 'ellipsis',
        whiteSpace: 'nowrap',
        opacity: 0.76,
        '&[data-unread]': {fontWeight: 700, opacity: 1},
        '&[aria-current], &:active': {background: 'color-mix(in srgb, currentcolor 12%, transparent)', opacity: 1},
    },
});

/**
 * A row takes only an id, and its selectors return plain values, so changes to other channels'
 * names do not make it render by themselves. If the store lacks the channel, the button has no
 * text.
 */
function Row({id, isUnread}: {id: string; isUnread: boolean}) {
    const dispatch = useDispatch<AppDispatch>();
    const name = useSelector((state: GlobalState) => getChannel(state, id)?.display_name);
    const isCurrent = useSelector((state: GlobalState) => getCurrentChannelId(state) === id);
    const open = () => {
        dispatch(handleSelectChannel(id));
        closeMainSideMenu();
    };
    // React writes false to `data-` and `aria-` attributes as the text "false", which the
    // selectors `[data-unread]` and `[aria-current]` would still match. Undefined leaves the
    // attribute out.
    return (
        <button
            type="button"
            className={styles.row}
            data-unread={isUnread || undefined}
            aria-current={isCurrent || undefined}
            onClick={open}
        >
            {name}
        </button>
    );
}

/** The user's channels in the current team, those with something new first. */
export function ChannelList() {
    // The ids become the keys of the items, so a channel may appear in only one section.
    const sections = useSelector((state: GlobalState) => getOrderedChannelIds(state));
    const unread = useSelector((state: GlobalState) => getUnreadChannelIds(state));
    return (
        <ul className={styles.list}>
            {sections
                .flatMap(({items}) => items)
                .map(id => (
                    <li key={id}>
                        <Row id={id} isUnread={unread.includes(id)} />
                    </li>
                ))}
        </ul>
    );
}
