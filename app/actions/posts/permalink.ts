import {dismissKeyboard} from '@platform/keyboard';
import {loadChannelsByTeamName} from '@/actions/teams/team_channels';
import {permalinkBadTeam} from '@/alerts/alerts';
import type {FormatText} from '@/i18n/use_text';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {Navigation} from '@/navigation/service';
import {getPost as getStoredPost} from '@/store/selectors/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/preferences';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {getPost} from './post_fetching';
import {selectFocusedPostId} from './post_records';

type Nothing = Record<never, never>;

/** Shows one post among its neighbours, over the current screen. The empty team name stands for the current team. */
export const showPermalink =
    (formatText: FormatText, teamName: string, postId: string, isPermalink = true): Thunk<Promise<Nothing>> =>
    async (dispatch, getState) => {
        const name = teamName || (getCurrentTeam(getState())?.name ?? '');
        const {error} = await dispatch(loadChannelsByTeamName(name, () => permalinkBadTeam(formatText)));
        if (error) {
            return {};
        }
        let isThreadPost: boolean | undefined;
        if (isCollapsedThreadsEnabled(getState())) {
            const post = getStoredPost(getState(), postId) ?? (await dispatch(getPost(postId))).data;
            if (!post) {
                return {};
            }
            isThreadPost = post.root_id !== '';
        }
        dismissKeyboard();
        dispatch(selectFocusedPostId(postId));
        const props = {isPermalink, isThreadPost, focusedPostId: postId, teamName};
        if (!Navigation.setProps('Permalink', props)) {
            showModalOverCurrentContext('Permalink', props, {background: 'rgba(0,0,0,0.2)'});
        }
        return {};
    };

export const closePermalink = (): Thunk<Promise<Nothing>> => async dispatch => {
    dispatch(selectFocusedPostId(''));
    return {};
};
