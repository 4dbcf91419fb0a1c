/*
 * Shows a team's picture if the store has an update time for it and the picture loads, and
 * otherwise two capital letters. The badge is drawn in both cases.
 */
import type {CSSProperties, ReactNode} from 'react';
import {Client4} from '@/client/client4';
import {useBrokenImage} from '@/hooks/use_broken_image';
import {useSelector} from '@/store/react';
import {getTeam} from '@/store/selectors/teams';
import {concatStyles} from '@/styles/class_names';
import styles from './team_icon.module.css';

interface Props {
    teamId: string;
    /** Renders a size of 24 instead of 40 pixels. */
    small?: boolean;
    /** A badge on the corner. */
    children?: ReactNode;
    testID?: string;
}

/** The icon of a team, or the first letters of its name. */
export function TeamIcon({teamId, small = false, children, testID}: Props) {
    // The team may be missing from the store. Then there is no source, and the letters stay empty.
    const team = useSelector(state => getTeam(state, teamId));
    // Holds the URL that failed instead of a flag, so a different source is tried again after an
    // error.
    const [broken, setBroken] = useBrokenImage();
    // A time of 0 counts like a missing one: no picture is requested.
    const lastUpdate = team?.last_team_icon_update;
    const source = lastUpdate ? Client4.getTeamIconUrl(teamId, lastUpdate) : undefined;
    // A team named "Design" falls back to "DE". The picture has an empty `alt` and the letters are
    // hidden from screen readers, so the surrounding element has to name the team.
    return (
        <span
            className={concatStyles(styles.team, small && styles.small)}
            style={small ? ({'--size': '24px'} as CSSProperties) : undefined}
            data-testid={testID}
        >
            {source && source !== broken ? (
                <img
                    key={source}
                    src={source}
                    alt=""
                    decoding="async"
                    className={styles.image}
                    onError={() => setBroken(source)}
                />
            ) : (
                <span aria-hidden>{team?.display_name.slice(0, 2).toUpperCase()}</span>
            )}
            {children}
        </span>
    );
}
