import {useTheme} from '@/hooks/use_theme';
import type {Theme} from '@/model/themes/types';
import {type Metric, PerfMarkerRecorder} from '@/performance_markers';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';

const getStyles = makeStyleSheetFromTheme(theme => ({
    screen: {
        flex: 1,
        padding: '8px 0 var(--inset-bottom)',
        overflowY: 'auto',
        background: changeOpacity(theme.centerChannelColor, 0.1),
    },
    row: {
        display: 'grid',
        gap: 8,
        justifyItems: 'center',
        margin: '0 16px 8px',
        padding: 16,
        borderRadius: 8,
        background: theme.centerChannelBg,
        color: theme.centerChannelColor,
    },
    name: {fontWeight: 700, textAlign: 'center'},
    duration: {padding: '4px 12px', border: '2px solid', borderRadius: 16, fontWeight: 700},
}));

/** The colour for what takes up to so many milliseconds. */
const GRADES: ReadonlyArray<[limit: number, color: keyof Theme]> = [
    [500, 'onlineIndicator'],
    [2000, 'awayIndicator'],
    [Number.POSITIVE_INFINITY, 'dndIndicator'],
];

const gradeOf = (milliseconds: number) => GRADES.find(([limit]) => milliseconds <= limit)?.[1] ?? 'dndIndicator';

function PerfMetricRow({name, startTime, endTime = 0, extra}: Metric) {
    const theme = useTheme();
    const styles = getStyles(theme);
    const duration = Math.round(endTime - startTime);
    return (
        <li className={styles.row}>
            <h2 className={styles.name}>{name}</h2>
            <p className={styles.duration} style={{color: theme[gradeOf(duration)]}}>
                {duration}ms
            </p>
            <p>{extra}</p>
        </li>
    );
}

/** How fast the app has felt since it was started. */
export function PerfMetrics() {
    const styles = getStyles(useTheme());
    return (
        <ul className={styles.screen}>
            {PerfMarkerRecorder.getMetrics().map(metric => (
                <PerfMetricRow key={`${metric.name}-${metric.startTime}`} {...metric} />
            ))}
        </ul>
    );
}
