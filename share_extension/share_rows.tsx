/*
 * Shows the chosen team and channel as two rows that open a picker through the share stack. Each
 * row hands the picker a callback, which reports the choice to the owner of the form's state and
 * then closes the picker. A channel is reported at once, but a team has to wait for its channels,
 * so its callback first checks that the choice still counts.
 */
import {getMyTeams} from '@/actions/teams/load_teams';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {useText} from '@/i18n/use_text';
import type {ChannelRecord} from '@/model/channels/types';
import type {TeamRecord} from '@/model/teams/types';
import {useDispatch, useSelector} from '@/store/react';
import {getDistinctMembers} from '@/store/selectors/channels/namesakes';
import {getTeamDefaultChannel, loadTeamChannels} from './pickers/team_channels';
import {useShareStack} from './share_stack';

interface TeamProps {
    team?: TeamRecord;
    onSelect: (team: TeamRecord, channel: ChannelRecord | null) => void;
}

/** A row with the chosen team, which opens the team picker. Choosing a team also chooses its default channel. */
export function ShareTeamButton({team, onSelect}: TeamProps) {
    const text = useText();
    const dispatch = useDispatch();
    const {open, goBack} = useShareStack();
    const openPicker = () => {
        // Not awaited, so the picker opens without waiting for the teams.
        dispatch(getMyTeams());
        // Belongs to one opening of the picker and is shared by the choices made in it.
        let latest: TeamRecord | undefined;
        const onSelectTeam = async (chosen: TeamRecord) => {
            // If the user taps A and then B, `latest` is B by the time A's channels arrive, so A
            // is dropped whichever load ends first.
            latest = chosen;
            await dispatch(loadTeamChannels(chosen.id));
            // The user may have chosen another team or gone back in the meantime.
            if (latest === chosen && isOpen()) {
                // The default channel is looked up after the load above, and may be null. The form
                // then clears its channel.
                onSelect(chosen, dispatch(getTeamDefaultChannel(chosen.id)));
                goBack();
            }
        };
        const title = text('mobile.routes.selectTeam');
        // `onSelectTeam` can refer to `isOpen` although it is declared here, because it runs when
        // a team is chosen, after `open` has returned.
        const isOpen = open('Teams', {title, currentTeamId: team?.id, onSelectTeam});
    };
    return (
        <Row
            title={text('mobile.share_extension.team')}
            value={team?.display_name}
            trailing={<OrvicIcon name="chevron-right" />}
            onPress={openPicker}
        />
    );
}

interface ChannelProps {
    channel?: ChannelRecord;
    teamId: string;
    onSelect: (channel: ChannelRecord) => void;
}

/** A row with the chosen channel, which opens the channel picker. */
export function ShareChannelButton({channel, teamId, onSelect}: ChannelProps) {
    const text = useText();
    const {open, goBack} = useShareStack();
    const distinctMembers = useSelector(state => getDistinctMembers(state, channel?.id ?? ''));
    // Nothing has to be loaded for a channel, so this needs no check for a later choice.
    const onSelectChannel = (chosen: ChannelRecord) => {
        onSelect(chosen);
        goBack();
    };
    return (
        <Row
            title={text('mobile.share_extension.channel')}
            value={channel?.display_name}
            description={distinctMembers}
            trailing={<OrvicIcon name="chevron-right" />}
            onPress={() =>
                open('Channels', {
                    title: text('mobile.routes.selectChannel'),
                    currentChannelId: channel?.id,
                    teamId,
                    onSelectChannel,
                })
            }
        />
    );
}
