import type {ReactNode} from 'react';
import {Row} from '@/components/kit/rows/row';
import {useSelector} from '@/store/react';
import {getTeam} from '@/store/selectors/teams';
import {TeamIcon} from './team_icon';

interface Props {
    teamId: string;
    /** The server's URL without the scheme. */
    currentUrl: string;
    onPress: () => void;
    /** Shown on the corner of the icon. */
    badge?: ReactNode;
    trailing?: ReactNode;
    'aria-current'?: boolean;
    testID?: string;
}

/** A team with its icon, name and URL. */
export function TeamRow({teamId, currentUrl, badge, ...row}: Props) {
    const team = useSelector(state => getTeam(state, teamId));
    return (
        team && (
            <Row
                leading={<TeamIcon teamId={teamId}>{badge}</TeamIcon>}
                title={team.display_name}
                description={<span className="line">{`${currentUrl}/${team.name}`}</span>}
                {...row}
            />
        )
    );
}
