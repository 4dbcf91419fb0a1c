import {type CSSProperties, type ReactNode, useState} from 'react';
import {useSelector} from 'react-redux';
import {Client4} from '@/client/client4';
import {RetryingImage} from '@/components/images/retrying_image';
import {getTeam} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import styles from './team_icon.module.css';

interface Props {
    teamId: string;
    /** 24 high in place of 40. */
    small?: boolean;
    /** A badge over its corner. */
    children?: ReactNode;
    testID?: string;
}

/** A team's picture; without one, the beginning of its name. */
export function TeamIcon({teamId, small = false, children, testID}: Props) {
    const team = useSelector((state: GlobalState) => getTeam(state, teamId));
    const [brokenFor, setBrokenFor] = useState('');
    const lastUpdate = team?.last_team_icon_update;
    return (
        <span
            className={concatStyles(styles.team, small && styles.small)}
            style={small ? ({'--size': '24px'} as CSSProperties) : undefined}
            data-testid={testID}
        >
            {lastUpdate && brokenFor !== teamId ? (
                <RetryingImage
                    className={styles.image}
                    src={Client4.getTeamIconUrl(teamId, lastUpdate)}
                    onError={() => setBrokenFor(teamId)}
                />
            ) : (
                team?.display_name.slice(0, 2).toUpperCase()
            )}
            {children}
        </span>
    );
}
