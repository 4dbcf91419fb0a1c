import {useState} from 'react';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useSelector, useStore} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getTeam} from '@/store/selectors/teams';
import {loadTeamChannels} from './pickers/team_channels';
import {readDraft, updateDraft} from './share_draft';

/** The text, team and channel that the user has chosen. They are restored after a reload. */
export function useChoice(sharedText = '') {
    const {getState} = useStore();
    const [choice, setChoice] = useState(() => {
        const {value = sharedText, ...draft} = readDraft();
        const {teamId = getCurrentTeamId(getState()), channelId = getCurrentChannelId(getState())} = draft;
        return {value, teamId, channelId};
    });
    const team = useSelector(state => getTeam(state, choice.teamId));
    const channel = useSelector(state => getChannel(state, choice.channelId));

    // Loaded channels are not stored, so those of another team may be missing after a reload.
    const isChannelMissing = choice.channelId !== '' && !channel;
    const load = {key: `channels to share into, of team ${choice.teamId}`, run: loadTeamChannels(choice.teamId)};
    useBackgroundLoad(isChannelMissing ? load : undefined);

    const change = (changed: Partial<typeof choice>) => {
        setChoice(before => ({...before, ...changed}));
        updateDraft(changed);
    };
    return {...choice, team, channel, change};
}
