/*
 * Draws the picker in which the user chooses a team for the share. A press stores the team's id,
 * which puts the spinner on its row, and then hands the team to the caller. Loading the channels
 * and closing the picker are left to that caller.
 */
import {useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {TeamIcon} from '@/components/teams/team_icon';
import {sortTeamsWithLocale} from '@/model/teams/teams';
import type {TeamRecord} from '@/model/teams/types';
import {useSelector} from '@/store/react';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {getMyTeams} from '@/store/selectors/teams';
import type {ShareRoutes} from '../share_stack';
import {PickerBar} from './picker_bar';

interface ItemProps {
    team: TeamRecord;
    selected: boolean;
    /** Whether its channels are being loaded. */
    loading: boolean;
    onSelect: (team: TeamRecord) => void;
}

/**
 * `loading` takes precedence over `selected` in the trailing slot. If Alpha is current and Beta is
 * pressed, Alpha keeps its check mark while Beta shows the spinner.
 */
function ShareTeamItem({team, selected, loading, onSelect}: ItemProps) {
    return (
        <Row
            leading={<TeamIcon teamId={team.id} testID="share_extension.team_item.team_icon" />}
            title={team.display_name}
            trailing={
                loading ? (
                    <span>
                        <LoadingSpinner size="small" />
                    </span>
                ) : (
                    selected && <OrvicIcon name="check" />
                )
            }
            aria-current={selected}
            onPress={() => onSelect(team)}
        />
    );
}

/**
 * Lists the user's teams, or shows a spinner while none is stored. A chosen team shows a spinner until `onSelectTeam`
 * closes the picker.
 */
export function ShareTeamsScreen({title, currentTeamId, onSelectTeam}: ShareRoutes['Teams']) {
    const locale = useSelector(getCurrentLocale);
    // This array comes from the store, so it is sorted below with `toSorted`, which copies it.
    // Sorting in place would reorder it for other readers too.
    const teams = useSelector(getMyTeams);
    // Holds one id, so pressing a second team moves the spinner there. Nothing here resets it, and
    // it lasts until the screen is unmounted.
    const [loadingId, setLoadingId] = useState('');
    return (
        <>
            <PickerBar title={title} />
            {teams.length ? (
                <main className="page" data-testid="share_extension.team_list.screen">
                    <div className="group">
                        {teams.toSorted(sortTeamsWithLocale(locale)).map(team => (
                            <ShareTeamItem
                                key={team.id}
                                team={team}
                                selected={team.id === currentTeamId}
                                loading={team.id === loadingId}
                                onSelect={() => {
                                    setLoadingId(team.id);
                                    onSelectTeam(team);
                                }}
                            />
                        ))}
                    </div>
                </main>
            ) : (
                <LoadingSpinner />
            )}
        </>
    );
}
