/*
 * Shows a sheet of actions for one thread. A hook builds the options from the store as plain data,
 * and the component maps them to rows. A press either runs the option at once and then closes the
 * sheet, or hands the option to the closing sheet, which dismisses the modal first. Reading and
 * saving are toggles, so the state of the thread and of its root post decides which half is
 * offered.
 */
import {copyText} from '@platform/clipboard';
import {useRef} from 'react';
import {showPermalink} from '@/actions/links/permalink';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {flagPost, unflagPost} from '@/actions/posts/save_post';
import {setThreadFollow} from '@/actions/threads/follow_thread';
import {markThreadRead} from '@/actions/threads/read_thread';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {SectionHeader} from '@/components/kit/rows/row';
import {SlideUpPanel, type SlideUpPanelHandle} from '@/components/slide_up_panel/slide_up_panel';
import {SlideUpPanelItem} from '@/components/slide_up_panel/slide_up_panel_item';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {goToThread} from '@/model/events';
import {PostListLocations} from '@/model/posts/constants';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getPostUrl} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost, isPostFlagged} from '@/store/selectors/posts/posts';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getCurrentTeam} from '@/store/selectors/teams';
import {getThread} from '@/store/selectors/threads';

interface ThreadOption {
    key: string;
    icon: GlyphName;
    label: MessageId;
    /** Runs the option before the sheet closes. By default, it runs afterwards. */
    runsAtOnce?: boolean;
    /**
     * The result is ignored, so an option that returns a promise is not awaited.
     */
    run: () => unknown;
}

/**
 * Builds the list anew in each render, so the labels follow the store while the sheet is open.
 * There are six options in any state, as each toggle fills one place.
 */
function useThreadOptions(rootId: string): ThreadOption[] {
    const dispatch = useDispatch();
    const userId = useSelector(getCurrentUserId);
    const thread = useSelector(state => getThread(state, rootId));
    // The root post may not be in the store by itself, so the copy inside the thread is the second
    // choice. With neither, the channel is an empty string.
    const channelId = useSelector(state => (getPost(state, rootId) ?? thread?.post)?.channel_id ?? '');
    const isSaved = useSelector(state => isPostFlagged(rootId, getMyPreferences(state)));
    const teamName = useSelector(state => getCurrentTeam(state)?.name ?? '');
    // Worked out while rendering, so that the link is ready when the user taps and copying has
    // nothing to wait for.
    const url = useSelector(state => getPostUrl(state, {id: rootId, channel_id: channelId}));
    // With 3 unread replies the sheet offers to mark the thread as read. With 0, or if the thread
    // isn't loaded, it offers the opposite.
    const isUnread = Boolean(thread?.unread_replies);

    return [
        {
            key: 'reply',
            icon: 'reply-outline',
            label: 'mobile.post_info.reply',
            run: () => goToThread({id: rootId, channel_id: channelId}),
        },
        {
            key: 'unfollow',
            icon: 'message-minus-outline',
            label: 'global_threads.options.unfollow',
            run: () => dispatch(setThreadFollow(userId, rootId, false)),
        },
        {
            key: 'open_in_channel',
            icon: 'globe',
            label: 'global_threads.options.open_in_channel',
            run: () => dispatch(showPermalink(teamName, rootId)),
        },
        isUnread
            ? {
                  key: 'mark_as_read',
                  icon: 'mark-as-unread',
                  label: 'global_threads.options.mark_as_read',
                  run: () => dispatch(markThreadRead(rootId)),
              }
            : {
                  key: 'mark_as_unread',
                  icon: 'mark-as-unread',
                  label: 'mobile.post_info.mark_unread',
                  // Passes the list's location along with the root post, as this is requested from
                  // the list of threads and not from a channel.
                  run: () => dispatch(setUnreadPost(userId, rootId, PostListLocations.GLOBAL_THREADS)),
              },
        isSaved
            ? {
                  key: 'unflag',
                  icon: 'bookmark-outline',
                  label: 'mobile.post_info.unflag',
                  run: () => dispatch(unflagPost(rootId)),
              }
            : {
                  key: 'flagged',
                  icon: 'bookmark-outline',
                  label: 'mobile.post_info.flag',
                  run: () => dispatch(flagPost(rootId)),
              },
        {
            key: 'permalink',
            icon: 'link-variant',
            label: 'get_post_link_modal.title',
            // Safari copies only while it handles the tap.
            runsAtOnce: true,
            run: () => copyText(url),
        },
    ];
}

/** The menu of a thread in the list of followed threads. */
export function GlobalThreadOptions({rootId}: ScreenProps['GlobalThreadOptions']) {
    const text = useText();
    const componentId = useComponentId();
    const sheet = useRef<SlideUpPanelHandle>(null);
    const options = useThreadOptions(rootId);
    // Waits until the modal is dismissed before it runs the callback. An option that opens another
    // screen, such as the reply, would otherwise start while this one is still closing.
    const close = async (callback?: () => void) => {
        await dismissModal({componentId});
        callback?.();
    };
    // Runs the chosen option exactly one way: here, or as the callback of the closing sheet.
    const choose = ({runsAtOnce, run}: ThreadOption) => {
        if (runsAtOnce) {
            run();
        }
        // An option that has already run must not be passed on, or it would run a second time.
        sheet.current?.closeWithAnimation(runsAtOnce ? undefined : run);
    };
    return (
        <SlideUpPanel ref={sheet} fitsContent onRequestClose={close} testID="global_threads.item.options">
            <SectionHeader>{text('global_threads.options.title')}</SectionHeader>
            {options.map(option => (
                <SlideUpPanelItem
                    key={option.key}
                    icon={option.icon}
                    text={text(option.label)}
                    onPress={() => choose(option)}
                    testID={`global_threads.options.${option.key}.action`}
                />
            ))}
        </SlideUpPanel>
    );
}
