/*
 * Groups a post's reactions by emoji and draws a chip for each group, followed by a button for the
 * emoji picker and one for the list of users. Counts and the user's own votes are derived from the
 * store on each render. A chip calls `toggle`, which dispatches an action that changes the store,
 * if the user has the permission for it. The only local state is the order of the emoji, which
 * lasts as long as the component is mounted.
 */
import {useState} from 'react';
import {addReaction, removeReaction} from '@/actions/posts/react_to_post';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Chip} from '@/components/kit/buttons/button';
import {useText} from '@/i18n/use_text';
import {getReactionsByName, MAX_ALLOWED_REACTIONS} from '@/model/emojis/reactions';
import type {PostRecord} from '@/model/posts/types';
import {Permissions} from '@/model/roles/permissions';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {openEmojiPicker} from '@/navigation/open/open_emoji_picker';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {canReact} from '@/store/selectors/posts/post_permissions';
import {getReactionsForPosts} from '@/store/selectors/posts/posts';
import {ReactionChip} from './reaction_chip';
import styles from './reactions_row.module.css';

/**
 * The reactions to a post with their counts, and a button to add one. Hidden if there are none. A tap on a reaction
 * adds or removes the user's own, a long press lists the users.
 */
export function ReactionsRow({post: {id, channel_id: channelId}}: {post: PostRecord}) {
    const text = useText();
    const dispatch = useDispatch();
    const userId = useSelector(getCurrentUserId);
    const reactions = useSelector(state => getReactionsForPosts(state).get(id));
    const canAdd = useSelector(state => canReact(state, channelId, Permissions.ADD_REACTION));
    const canRemove = useSelector(state => canReact(state, channelId, Permissions.REMOVE_REACTION));
    const byName = getReactionsByName(reactions);
    /** Emoji keep their places while people change their votes, so that a tap doesn't hit another one. */
    const [places] = useState(() => new Set<string>());
    // A Set keeps the place of the first insertion, so a known name stays where it is and a new
    // one goes to the end. Names are never taken out: if the second of three emoji loses its last
    // reaction, it leaves the row, and it returns as the second when somebody uses it again.
    for (const emojiName of byName.keys()) {
        places.add(emojiName);
    }
    // Has to come after the hooks, which must run on every render. The places outlive a moment
    // without reactions, as the component stays mounted.
    if (!byName.size) {
        return null;
    }

    const add = (emojiName: string) => dispatch(addReaction(id, emojiName));
    // `isOwn` is the state before the tap. The chip passes the opposite of the state it wants, so
    // a wish for true arrives as false and leads to `add`.
    const toggle = async (emojiName: string, isOwn: boolean) => {
        if (isOwn) {
            // Without the permission nothing is dispatched, and the empty object reports no error.
            // Adding and removing are checked separately, so a user may have only one of the two.
            return canRemove ? dispatch(removeReaction(id, emojiName)) : {};
        }
        return canAdd ? add(emojiName) : {};
    };
    const showUsers = () => showModalOverCurrentContext('ReactionList', {postId: id});
    return (
        <div className={styles.reactions}>
            {Array.from(places, emojiName => {
                // Undefined for an emoji that had reactions earlier but has none now. It draws
                // nothing and keeps its place in the set.
                const group = byName.get(emojiName);
                return (
                    group && (
                        <ReactionChip
                            key={emojiName}
                            emojiName={emojiName}
                            count={group.length}
                            highlight={group.some(reaction => reaction.user_id === userId)}
                            onPress={toggle}
                            onLongPress={showUsers}
                        />
                    )
                );
            })}
            {canAdd && byName.size < MAX_ALLOWED_REACTIONS && (
                <Chip
                    aria-label={text('mobile.post_info.add_reaction')}
                    onPress={() => openEmojiPicker({id: 'mobile.post_info.add_reaction'}, add)}
                >
                    <OrvicIcon name="emoticon-plus-outline" size={20} />
                </Chip>
            )}
            <Chip className="visible-on-focus" onPress={showUsers}>
                {text('mobile.reaction_list.title')}
            </Chip>
        </div>
    );
}
