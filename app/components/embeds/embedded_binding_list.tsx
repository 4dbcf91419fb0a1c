/*
 * Turns the bindings that apps attach to a post into cards, and runs a binding when the user
 * presses its button or picks it from a menu. The raw value from the post is checked against a
 * shape, each card cleans its own bindings, and those that can be run become buttons or menus.
 * Both kinds run through the same hook, which adds the context of the post and decides where the
 * answer appears.
 */
import {useMemo} from 'react';
import {postEphemeralCallResponseForPost} from '@/apps/ephemeral_answers';
import {runBinding} from '@/apps/run_binding';
import {appBindingShape} from '@/client/form_shapes';
import {list, optional} from '@/client/shape';
import {AutocompleteSelector} from '@/components/autocomplete_selector/autocomplete_selector';
import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import {Collapsible} from '@/components/post/collapsible';
import {useBusy} from '@/hooks/use_busy';
import {useScreenState} from '@/hooks/use_screen_state';
import {useText} from '@/i18n/use_text';
import {cleanBinding} from '@/model/apps/bindings';
import {AppBindingLocations, AppExpandLevels} from '@/model/apps/constants';
import type {AppBindingRecord, AppCallResponse} from '@/model/apps/types';
import type {Choice} from '@/model/forms/fields';
import type {PostRecord} from '@/model/posts/types';
import {Alert} from '@/navigation/alert';
import {useStore} from '@/store/react';
import {isPostSelected} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {EmbedButton} from './embed_button';
import {EmbedCard, EmbedTitle} from './embed_card';
import styles from './embeds.module.css';
import type {EmbedProps} from './post_embed';

const {IN_POST} = AppBindingLocations;

/**
 * Returns a function that runs a binding of a post. The app's response is shown as an ephemeral reply. Errors also show
 * an alert if the thread of that reply is not open.
 */
function useRunInPost(post: PostRecord) {
    const text = useText();
    const {dispatch, getState} = useStore();
    const showText = (message: string, response: AppCallResponse) =>
        dispatch(postEphemeralCallResponseForPost(response, message, post));
    // A reply in a thread can go unnoticed while collapsed threads are on and that thread is
    // closed, hence the alert. A post with an empty `root_id` starts its own thread, so its own id
    // is compared.
    const showError = (message: string, response: AppCallResponse) => {
        showText(message, response);
        if (isCollapsedThreadsEnabled(getState()) && !isPostSelected(getState(), post.root_id || post.id)) {
            Alert.alert(text('mobile.general.error.title'), message);
        }
    };
    // Passes on a copy whose location begins with the prefix for posts. The binding itself stays
    // unchanged, so running it twice doesn't add the prefix twice.
    return (binding: AppBindingRecord) =>
        dispatch(
            runBinding(
                {...binding, location: `${IN_POST}${binding.location}`},
                {channel_id: post.channel_id, post_id: post.id},
                {expand: {post: AppExpandLevels.EXPAND_ALL}, showText, showError},
            ),
        );
}

interface Props {
    binding: AppBindingRecord;
    post: PostRecord;
}

function EmbeddedBindingButton({binding, post}: Props) {
    const run = useRunInPost(post);
    return <EmbedButton label={binding.label ?? ''} onPress={() => run(binding)} />;
}

function EmbeddedBindingMenu({binding: {label, location = '', bindings = []}, post}: Props) {
    const runInPost = useRunInPost(post);
    const {isBusy, run} = useBusy();
    // The key holds both the post and the location, so two menus of one post remember separate
    // choices.
    const [chosen, setChosen] = useScreenState<Choice | undefined>(`choice ${post.id} ${location}`, undefined);
    // The location serves as the value of an option, because `choose` finds the binding by it.
    const options = useMemo(
        () => bindings.map(option => ({text: option.label ?? '', value: option.location ?? ''})),
        [bindings],
    );
    const choose = (choice: Choice) => {
        // If two options have the same location, the first one runs.
        const binding = bindings.find(option => option.location === choice.value);
        // Set before the call starts, so the menu shows the choice while it is disabled, and keeps
        // it if the call fails.
        setChosen(choice);
        if (binding) {
            run(() => runInPost(binding));
        }
    };
    return (
        <AutocompleteSelector
            placeholder={label}
            options={options}
            selected={chosen}
            disabled={isBusy}
            onSelected={choice => choose(choice as Choice)}
        />
    );
}

function EmbeddedBinding({binding, post}: Props) {
    // Without an app id and a call there is nothing to run, so such bindings get no button or
    // menu. This holds for a menu as a whole too, whatever its options contain.
    const actions = useMemo(
        () => (cleanBinding(binding, IN_POST).bindings ?? []).filter(({app_id, call}) => app_id && call),
        [binding],
    );
    return (
        <EmbedCard>
            {binding.label && <EmbedTitle value={binding.label} />}
            {binding.description && (
                <Collapsible id={`${post.id} ${binding.description}`} share={0.4}>
                    <RenderedMarkdown value={binding.description} disableGallery />
                </Collapsible>
            )}
            {actions.length > 0 && (
                <div className={styles.actions}>
                    {actions.map(action => {
                        // An empty list of nested bindings counts as none and gives a button.
                        const Action = action.bindings?.length ? EmbeddedBindingMenu : EmbeddedBindingButton;
                        // Locations have to differ within a card, as they tell its actions apart
                        // between renders.
                        return <Action key={action.location} binding={action} post={post} />;
                    })}
                </div>
            )}
        </EmbedCard>
    );
}

/** The cards that apps add to a post, with their texts, buttons and menus. */
export function EmbeddedBindingList({post}: EmbedProps) {
    const bindings = post.props?.app_bindings;
    // A post without bindings gives no cards. Checking makes new objects, so the result is kept
    // until the post's bindings change; otherwise the memoised values in each card would be
    // computed on every render.
    const cards = useMemo(() => optional(list(appBindingShape))(bindings) ?? [], [bindings]);
    return cards.map((binding, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an app may show the same card twice.
        <EmbeddedBinding key={`binding_${index}`} binding={binding} post={post} />
    ));
}
