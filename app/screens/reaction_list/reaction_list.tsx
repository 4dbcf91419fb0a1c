/*
 * Shows who reacted to a post, in a panel with a row of tabs above the list. The reactions come
 * from the store and are grouped into tabs on each render, so the counts and rows follow changes
 * while the panel is open. Only the name of the chosen tab is state. Profiles are loaded in the
 * background, and each `ReactionRow` fills in once its user is in the store.
 */
import {useRef, useState} from 'react';
import {missingProfiles} from '@/actions/users/profiles';
import {EmojiView} from '@/components/emoji_view';
import {Chip} from '@/components/kit/buttons/button';
import {SlideUpPanel} from '@/components/slide_up_panel/slide_up_panel';
import {useCloseWithPost} from '@/hooks/use_close_with_post';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {toSpokenName} from '@/model/emojis/emojis';
import {ALL_EMOJIS, getReactionsByName, getSortedReactionsForHeader, getUniqueUserIds} from '@/model/emojis/reactions';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getReactionsForPosts} from '@/store/selectors/posts/posts';
import styles from './reaction_list.module.css';
import {ReactionRow} from './reaction_row';

/** Lists the reactions to a post, with a tab for all of them and one for each emoji. */
export function ReactionList({postId}: ScreenProps['ReactionList']) {
    const text = useText();
    const componentId = useComponentId();
    const header = useRef<HTMLDivElement>(null);
    // A name rather than a tab, because the tabs are rebuilt on each render. If `heart` is
    // selected and its last reaction goes, the first tab is shown, but `heart` stays selected and
    // comes back with the next such reaction.
    const [selected, setSelected] = useState(ALL_EMOJIS);
    const reactions = useSelector(state => getReactionsForPosts(state).get(postId));
    useCloseWithPost(postId, () => dismissModal({componentId}));
    // A row draws nothing without its user. The IDs are unique, so a user with several reactions
    // is asked for once.
    useBackgroundLoad(missingProfiles(getUniqueUserIds(reactions)));

    const select = (name: string) => {
        setSelected(name);
        // The scrolling element is an ancestor of the tabs, found by its class. Without this, a
        // short list chosen after scrolling far down a long one would not start at its first row.
        header.current?.closest('.sheet')?.scrollTo(0, 0);
    };
    const tabs = getSortedReactionsForHeader(getReactionsByName(reactions));
    // A tab disappears when its last reaction is removed.
    const shown = tabs.find(({name}) => name === selected) ?? tabs[0];
    // `shown` is undefined if there are no tabs. The row keys join user and emoji, as one user can
    // appear several times among all reactions.
    return (
        <SlideUpPanel initialPosition={0.55} onRequestClose={() => dismissModal({componentId})}>
            <div ref={header} role="tablist" className={styles.tabs}>
                {tabs.map(({name, count}) => (
                    <Chip
                        key={name}
                        role="tab"
                        aria-selected={name === shown?.name}
                        aria-label={name === ALL_EMOJIS ? undefined : `${toSpokenName(name)}, ${count}`}
                        onPress={() => select(name)}
                    >
                        {name === ALL_EMOJIS ? (
                            text('mobile.reaction_header.all_emojis')
                        ) : (
                            <span className="emoji">
                                <EmojiView emojiName={name} literal={`:${name}:`} />
                            </span>
                        )}
                        <span>{count}</span>
                    </Chip>
                ))}
            </div>
            {shown?.reactions.map(({user_id, emoji_name}) => (
                <ReactionRow key={`${user_id} ${emoji_name}`} userId={user_id} emojiName={emoji_name} />
            ))}
        </SlideUpPanel>
    );
}
