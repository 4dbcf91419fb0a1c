/*
 * Renders a hashtag as a pressable word that opens a search for its tag.
 */
import {FeedbackTouchable} from '@/components/feedback_touchable';
import {dismissAllModals, popToRoot, showSearchModal} from '@/navigation/helpers';
import {concatStyles} from '@/styles/style_sheet';
import {inlineButton} from './inline_button';

/** Leads to the messages with the same tag. */
export function Hashtag({hashtag, linkStyle}: {hashtag: string; linkStyle?: string}) {
    const search = async () => {
        // Both steps are awaited, so that the search modal opens last and isn't among the modals
        // being closed.
        await dismissAllModals();
        await popToRoot();
        showSearchModal(`#${hashtag}`);
    };
    return (
        <FeedbackTouchable className={concatStyles(inlineButton, linkStyle)} onPress={search}>
            #{hashtag}
        </FeedbackTouchable>
    );
}
