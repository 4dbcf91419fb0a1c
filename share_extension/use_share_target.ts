import {useState} from 'react';
import {useBackgroundLoad} from '@/hooks/use_load';
import {isArchivedChannel} from '@/model/channels/channels';
import {useSelector, useStore} from '@/store/react';
import {getChannel, getCurrentChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getTeam} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import {findDefaultChannel, getTeamDefaultChannel, loadTeamChannels} from './pickers/team_channels';
import {readDraft, updateDraft} from './share_draft';

/** Returns the id of the current channel. If that is archived, it is the team's default channel. */
const findFirstChannelId = (): Thunk<string> => (dispatch, getState) => {
    const current = getCurrentChannel(getState());
    return current && isArchivedChannel(current)
        ? (dispatch(getTeamDefaultChannel(getCurrentTeamId(getState())))?.id ?? '')
        : getCurrentChannelId(getState());
};

/**
 * Returns the text, team and channel that the user has chosen, and `change` to choose others. They are restored after a
 * reload. At first, they are the shared text, and the team and channel that were last open in the app, or the team's
 * default channel if none was. If the store lacks the channel, loads those of the team; `channel` is undefined until then.
 */
export function useShareTarget(sharedText = '') {
    const {dispatch, getState} = useStore();
    const [choice, setChoice] = useState(() => {
        const {value = sharedText, ...draft} = readDraft();
        const {teamId = getCurrentTeamId(getState()), channelId = dispatch(findFirstChannelId())} = draft;
        return {value, teamId, channelId};
    });
    const team = useSelector(state => getTeam(state, choice.teamId));
    const channelId = useSelector(state => choice.channelId || (findDefaultChannel(state, choice.teamId)?.id ?? ''));
    const channel = useSelector(state => getChannel(state, channelId));

    // The channels of another team are missing after a reload, which doesn't keep them, or if loading them has failed.
    const load = {key: `channels to share into, of team ${choice.teamId}`, run: loadTeamChannels(choice.teamId)};
    useBackgroundLoad(channel || !choice.teamId ? undefined : load);

    const change = (changed: Partial<typeof choice>) => {
        setChoice(before => ({...before, ...changed}));
        updateDraft(changed);
    };
    return {...choice, channelId, team, channel, change};
}
