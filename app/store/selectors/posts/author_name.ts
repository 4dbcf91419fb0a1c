import {postUserDisplayName} from '@/model/posts/authorship';
import type {PostRecord} from '@/model/posts/types';
import {getConfig} from '@/store/selectors/config';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

/** The name under which a post is shown: that of its author, or the one that a webhook has set. */
export const getAuthorName = (state: GlobalState, post: PostRecord): string =>
    postUserDisplayName(
        post,
        getUser(state, post.user_id),
        getTeammateNameDisplaySetting(state),
        getConfig(state).EnablePostUsernameOverride === 'true',
    );
