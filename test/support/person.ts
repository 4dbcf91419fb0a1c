/*
 * Gives a test short functions for what one user does, on top of the app's own actions and with no
 * browser. `openPerson` first opens the team, then connects and asks for the threads, and from
 * then on answers changes of the open channel's list as the screen would. Channels are named by
 * name and posts by text, and both are turned into ids or records at the moment of the call. The
 * functions dispatch to that app's store and mostly return the result, so a test can wait for it
 * or let several actions overlap.
 */
import {joinChannel} from '@/actions/channels/join_channel';
import {leaveChannel} from '@/actions/channels/leave_channel';
import {handleListMoved} from '@/actions/channels/mark_channel_read';
import {muteChannel} from '@/actions/channels/mute_channel';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {saveDraft} from '@/actions/drafts/save_draft';
import {deletePost, removePost} from '@/actions/posts/delete_post';
import {editPost} from '@/actions/posts/edit_post';
import {getPostThread} from '@/actions/posts/loading/load_posts';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {addReaction, removeReaction} from '@/actions/posts/react_to_post';
import {selectPost} from '@/actions/posts/select_post';
import {createPost} from '@/actions/posts/send_post';
import {setThreadFollow} from '@/actions/threads/follow_thread';
import {refreshThreads} from '@/actions/threads/load_threads';
import {updateThreadRead} from '@/actions/threads/read_thread';
import type {PostListLocation} from '@/model/posts/constants';
import {findPosts, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getThread} from '@/store/selectors/threads';
import {byName} from '../../server/chat/by_name';
import type {Chat} from '../../server/chat/chat';
import {connect} from './connect';
import {openTeam} from './open_team';
import {openWindow, signIn, type TestApp} from './test_app';

/**
 * Derived from the returned object, so a function added there belongs to the type at once.
 */
export type Person = Awaited<ReturnType<typeof openPerson>>;

/**
 * Signs in a user, without a browser, and returns functions for what users do in the app. Posts are identified by their
 * texts. With `beside`, it opens a second window of that app instead.
 */
export async function openPerson({chat, url}: {chat: Chat; url: string}, username: string, beside?: TestApp) {
    // `openTeam` needs nothing but a `signIn`, so a replacement decides between a new session and
    // another window of `beside`. In the second case the name is not used for signing in.
    const app = await openTeam({signIn: name => (beside ? openWindow(url, beside) : signIn(url, name))}, username);
    const {dispatch, getState} = app;
    const connected = connect(app);
    if (!beside) {
        // A second window is opened while events get lost, perhaps the first one.
        await connected;
    }
    // Not awaited, so the threads may still be loading when the person is returned.
    dispatch(refreshThreads());

    // Compared by identity below, so a new array counts as a change even if it holds the same ids.
    let shownIds: string[] | null = null;
    app.subscribe(() => {
        const channelId = getCurrentChannelId(getState());
        const ids = getPostIdsInChannel(getState(), channelId);
        if (ids !== shownIds) {
            // Must be set before the dispatch. The dispatch can call this subscriber again, and
            // with the old value it would see the same change each time and never stop.
            shownIds = ids;
            // The list of the channel does this after it has shown new posts.
            dispatch(handleListMoved(channelId, {isAtEnd: true, isLineSeen: true}));
        }
    });

    // Channels are looked up through `chat` and not in the app's state, so `join` doesn't depend
    // on what the app has loaded.
    const {channel} = byName(chat);
    const me = getCurrentUserId(getState());
    // Searches the posts of the whole store, not just of the open channel, and takes the first
    // match, so texts should be unique. A post that is still being sent isn't found yet.
    const find = (message: string): PostRecord => {
        const {posts} = getState().entities.posts;
        const post = findPosts(posts, posts.keys()).find(
            each => each.message === message && !isPostPendingOrFailed(each),
        );
        if (!post) {
            // Most callers throw this at once, before there is a promise. In `openThread`, which
            // is async, it becomes a rejection.
            throw new Error(`${username} sees no post "${message}".`);
        }
        return post;
    };
    return {
        ...app,
        username,
        enter: (name: string) => dispatch(handleSelectChannel(channel(name).id)),
        /** Saves the draft of a reply. The text is also used as the id of the thread, so each text is another draft. */
        draft: (text: string) => dispatch(saveDraft({channelId: '', rootId: text}, text)),
        send: (message: string, name: string) => dispatch(createPost({channel_id: channel(name).id, message})),
        // The reply goes to the channel of `root`, whichever channel is open. `root` must be the
        // first post of a thread, because its own id becomes the `root_id`.
        answer: (root: string, message: string) => {
            const {id, channel_id} = find(root);
            return dispatch(createPost({channel_id, message, root_id: id}));
        },
        // Edits a copy, so the record in the store is not changed directly.
        edit: (message: string, better: string) => dispatch(editPost({...find(message), message: better})),
        // The post is looked up once, before anything is removed. It is then taken out of the app
        // without waiting for the deletion, and the caller gets the promise of the deletion.
        remove: (message: string) => {
            const post = find(message);
            const deleting = dispatch(deletePost(post));
            dispatch(removePost(post));
            return deleting;
        },
        react: (message: string, emoji: string) => dispatch(addReaction(find(message).id, emoji)),
        unreact: (message: string, emoji: string) => dispatch(removeReaction(find(message).id, emoji)),
        markUnread: (message: string, location?: PostListLocation) =>
            dispatch(setUnreadPost(me, find(message).id, location)),
        async openThread(root: string) {
            const {id} = find(root);
            dispatch(selectPost(id));
            await dispatch(getPostThread(id));
            // Read only after the thread has loaded, since loading can change the state. A thread
            // that isn't followed is not marked as read.
            if (getThread(getState(), id)?.is_following) {
                await dispatch(updateThreadRead(me, id, Date.now()));
            }
        },
        closeThread: () => dispatch(selectPost('')),
        follow: (root: string, isFollowing: boolean) => dispatch(setThreadFollow(me, find(root).id, isFollowing)),
        mute: (name: string, isMuted = true) => dispatch(muteChannel(channel(name).id, isMuted)),
        leave: (name: string) => dispatch(leaveChannel(channel(name))),
        join: (name: string) => dispatch(joinChannel(me, {channelId: channel(name).id})),
    };
}
