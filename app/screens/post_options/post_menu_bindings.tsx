/*
 * Shows the entries that apps add to the menu of a post and runs the chosen one. The bindings come
 * from the store if it holds those of the post's channel, and are loaded otherwise. Pressing an
 * entry starts closing the sheet and runs the binding at the same time, and the callbacks given to
 * `runBinding` wait for the closing where the order matters.
 */
import {useState} from 'react';
import {postEphemeralCallResponseForPost} from '@/apps/ephemeral_answers';
import {appBindings} from '@/apps/fetch_bindings';
import {runBinding} from '@/apps/run_binding';
import {SlideUpPanelItem} from '@/components/slide_up_panel/slide_up_panel_item';
import {useLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {validateBindings} from '@/model/apps/bindings';
import {AppBindingLocations} from '@/model/apps/constants';
import type {AppBindingRecord} from '@/model/apps/types';
import {isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Alert} from '@/navigation/alert';
import {useSelector, useStore} from '@/store/react';
import {
    appsEnabled,
    getThreadAppsBindingsChannelId,
    makeAppBindingsSelector,
    makeRHSAppBindingSelector,
} from '@/store/selectors/apps';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import styles from './post_menu_bindings.module.css';

const {POST_MENU_ITEM} = AppBindingLocations;

const getChannelBindings = makeAppBindingsSelector(POST_MENU_ITEM);
const getThreadBindings = makeRHSAppBindingSelector(POST_MENU_ITEM);

/** Returns the stored bindings for the posts of a channel, or undefined if they have to be loaded. */
function getBindings(state: GlobalState, channelId: string): AppBindingRecord[] | undefined {
    // The current channel is checked first, so its bindings win if the open thread belongs to the
    // same channel. For a third channel, such as that of a search result, nothing is stored.
    if (channelId === getCurrentChannelId(state)) {
        return getChannelBindings(state);
    }
    return channelId === getThreadAppsBindingsChannelId(state) ? getThreadBindings(state) : undefined;
}

interface Props {
    post: PostRecord;
    closeWithAnimation: (callback: () => void) => void;
}

/** The actions that apps offer for a post. Empty for system messages. */
export function PostMenuBindings({post, closeWithAnimation}: Props) {
    const text = useText();
    const {dispatch, getState} = useStore();
    const {id: post_id, root_id, channel_id} = post;
    // Decided once per mount, so the entries don't appear or vanish while the menu is open.
    const [isOffered] = useState(() => appsEnabled(getState()) && !isSystemMessage(post));
    // An empty array means that nothing is offered, while undefined means that the bindings have
    // to be loaded. Mixing them up would send a request for system messages.
    const [stored] = useState(() => (isOffered ? getBindings(getState(), channel_id) : []));
    const userId = useSelector(getCurrentUserId);
    const {data: loaded = []} = useLoad(stored ? undefined : appBindings(userId, channel_id));
    // Loaded bindings are a tree with a branch for each location, of which only the post menu's is
    // used. If that branch has two bindings and another has three, two remain. Stored ones skip
    // this step.
    const bindings =
        stored ??
        validateBindings(loaded)
            .filter(({location}) => location === POST_MENU_ITEM)
            .flatMap(menu => menu.bindings ?? []);

    // The sheet starts to close at once, and `closed` resolves when its animation has ended.
    const run = (binding: AppBindingRecord) => {
        const closed = new Promise<void>(resolve => closeWithAnimation(resolve));
        dispatch(
            runBinding(
                binding,
                {channel_id, post_id, root_id},
                {
                    expand: {post: 'all'},
                    closeScreen: async () => closed,
                    showText: (message, response) =>
                        dispatch(postEphemeralCallResponseForPost(response, message, post)),
                    // The alert waits for the sheet to be gone. An answer in text doesn't wait, as
                    // it becomes a post in the list.
                    showError: async message => {
                        await closed;
                        Alert.alert(text('mobile.general.error.title'), message);
                    },
                },
            ),
        );
    };
    // Bindings without a label would give blank rows. If none is left, the frame around them isn't
    // rendered either.
    const labelled = bindings.filter(({label}) => label);
    return (
        labelled.length > 0 && (
            <div className={styles.apps}>
                {labelled.map(binding => (
                    <SlideUpPanelItem
                        key={`${binding.app_id}${binding.location}`}
                        icon={{uri: binding.icon}}
                        text={binding.label ?? ''}
                        onPress={() => run(binding)}
                    />
                ))}
            </div>
        )
    );
}
