import {handleTeamChange} from '@/actions/teams/switch_team';
import {dismissAllModalsAndPopToRoot, showSearchModal} from '@/navigation/helpers';
import {useStore} from '@/store/react';
import {getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {getPost} from '@/store/selectors/posts/posts';
import styles from './mentions.module.css';
import {TextLink} from './text_link';

interface Props {
    hashtag: string;
    /** The post with the hashtag, which may be from another team than the current one. */
    postId?: string;
}

/**
 * A hashtag. A tap closes all screens above the channel and searches for messages with the same tag. A search finds those
 * of the open team, so the team of the post is opened first.
 */
export function Hashtag({hashtag, postId = ''}: Props) {
    const {dispatch, getState} = useStore();
    const search = async () => {
        const teamId = getTeamIdOfChannel(getState(), getPost(getState(), postId)?.channel_id ?? '');
        await dismissAllModalsAndPopToRoot();
        dispatch(handleTeamChange(teamId));
        showSearchModal(`#${hashtag}`);
    };
    return (
        <TextLink href={`#${hashtag}`} className={styles.mention} onPress={search}>
            #{hashtag}
        </TextLink>
    );
}
