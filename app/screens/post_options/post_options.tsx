/*
 * Draws the menu of one post in a slide-up panel and runs the entry that is pressed. Facts about
 * the post decide which entries of `POST_OPTIONS` get a row, and the `when` of the pressed entry
 * picks from `RUN_OPTION` how its action is timed against the closing of the panel. Options, quick
 * reactions and the rows of apps share one `close`, whose optional callback is for work that has
 * to wait until the menu is gone.
 */
import {useEffect, useRef, useState} from 'react';
import {addReaction} from '@/actions/posts/react_to_post';
import {ask} from '@/alerts/alerts';
import {SlideUpPanel, type SlideUpPanelHandle} from '@/components/slide_up_panel/slide_up_panel';
import {SlideUpPanelItem} from '@/components/slide_up_panel/slide_up_panel_item';
import {useCloseWithPost} from '@/hooks/use_close_with_post';
import {useText} from '@/i18n/use_text';
import {dismissModal} from '@/navigation/helpers';
import {openEmojiPicker} from '@/navigation/open/open_emoji_picker';
import {prepareScreen} from '@/navigation/registry';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getPost} from '@/store/selectors/posts/posts';
import {sameFields} from '@/utils/records';
import {canReactQuickly, POST_OPTIONS, type PostOption} from './options';
import {getPostFacts} from './post_facts';
import {PostMenuBindings} from './post_menu_bindings';
import {ReactionPicker} from './reaction_picker';

type Close = (callback?: () => void) => void;

/** Runs an option before, during or after the exit animation of the sheet. */
const RUN_OPTION: Record<PostOption['when'], (run: () => unknown, close: Close) => unknown> = {
    'before closing'(run, close) {
        run();
        close();
    },
    'while closing'(run, close) {
        close();
        // The action waits for the next frame, so the call that closes the sheet comes first and
        // the work of the action does not hold it up.
        requestAnimationFrame(run);
    },
    'after closing': (run, close) => close(run),
    // If the browser refuses to copy, the sheet stays open without a check mark.
    async copy(run, close) {
        // A rejected `run` skips `close`. If it succeeds, `copied` is set before the sheet starts
        // to leave, so the check mark can be seen.
        await run();
        close();
    },
};

/** The menu of a post: the rows of `POST_OPTIONS`, those of apps, and with `showAddReaction` a choice of reactions. */
export function PostOptions({post: given, location, showAddReaction = false}: ScreenProps['PostOptions']) {
    const text = useText();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const sheet = useRef<SlideUpPanelHandle>(null);
    const [copied, setCopied] = useState<string>();
    // The store has the current version of the post. `given` stands in if the store has none with
    // this ID.
    const post = useSelector(state => getPost(state, given.id)) ?? given;
    // With `sameFields`, a new object with equal fields counts as unchanged and causes no render.
    const facts = useSelector(state => getPostFacts(state, post, location), sameFields);
    useEffect(() => {
        prepareScreen('AddReaction');
    }, []);

    const close: Close = callback => sheet.current?.closeWithAnimation(callback);
    useCloseWithPost(post.id, close);
    const react = (emojiName: string) => dispatch(addReaction(post.id, emojiName));
    const choose = async ({id, question, when, run}: PostOption) => {
        // An option without a question runs at once. If the answer is no, nothing is dispatched
        // and the sheet stays open.
        if (!question || (await ask(question))) {
            const runOption = async () => {
                await dispatch(run(post, location));
                setCopied(when === 'copy' ? id : undefined);
            };
            RUN_OPTION[when](runOption, close);
        }
    };
    return (
        <SlideUpPanel
            ref={sheet}
            fitsContent
            onRequestClose={async callback => {
                // The callback may open another screen, such as the emoji picker, so it has to
                // wait until this modal is dismissed.
                await dismissModal({componentId});
                callback?.();
            }}
        >
            {showAddReaction && canReactQuickly(facts) && (
                <ReactionPicker
                    addReaction={emojiName => {
                        react(emojiName);
                        close();
                    }}
                    openReactionScreen={() =>
                        close(() => openEmojiPicker({id: 'mobile.post_info.add_reaction'}, react))
                    }
                />
            )}
            {POST_OPTIONS.filter(({isShown}) => isShown(facts)).map(option => (
                <SlideUpPanelItem
                    key={option.id}
                    icon={option.id === copied ? 'check' : option.icon}
                    text={text(typeof option.label === 'string' ? option.label : option.label(facts))}
                    destructive={option.isDestructive}
                    onPress={() => choose(option)}
                    testID={`post_options.${option.id}`}
                />
            ))}
            <PostMenuBindings post={post} closeWithAnimation={close} />
        </SlideUpPanel>
    );
}
