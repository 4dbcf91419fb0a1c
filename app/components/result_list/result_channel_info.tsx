/*
 * Writes a line with the name of a channel, its team and an archive mark, read from the store by
 * the channel's id. Parts without data are left out, so an unknown channel gives an empty
 * paragraph, which still carries its id.
 */
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {IntlText} from '@/components/text/intl_text';
import {isArchivedChannel, isConversation} from '@/model/channels/channels';
import {useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {getMyTeamsCount, getTeam} from '@/store/selectors/teams';
import {concatStyles} from '@/styles/class_names';
import styles from './result_list.module.css';

interface Props {
    /**
     * The post below refers to this id for its description, so it must be unique in the page.
     */
    id: string;
    channelId: string;
    /** Marks an archived channel. */
    showsArchived: boolean;
}

/** The channel of a post in a result list. The team is shown if the user has several. */
export function ResultChannelInfo({id, channelId, showsArchived}: Props) {
    const channel = useSelector(state => getChannel(state, channelId));
    // Undefined for conversations, for users with a single team and while the team isn't in the
    // store. The markup then leaves out the team.
    const teamName = useSelector(state =>
        channel && !isConversation(channel) && getMyTeamsCount(state) > 1
            ? getTeam(state, channel.team_id)?.display_name
            : undefined,
    );
    return (
        <p id={id} className={styles.channel}>
            <strong className="line">{channel?.display_name}</strong>
            {teamName && <span className={concatStyles('line', styles.team)}>{teamName}</span>}
            {showsArchived && channel && isArchivedChannel(channel) && (
                <span className={styles.archived}>
                    <OrvicIcon name="archive-outline" className="icon-small" />
                    <IntlText id="search_item.channelArchived" />
                </span>
            )}
        </p>
    );
}
