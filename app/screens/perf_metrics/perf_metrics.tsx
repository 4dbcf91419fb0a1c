import {type Metric, PerfMarkerRecorder} from '@/performance_markers';
import styles from './perf_metrics.module.css';

/** The colour of a duration, by its upper limit in milliseconds. */
const DURATION_COLORS: ReadonlyArray<[limit: number, color: string]> = [
    [500, 'var(--online-indicator)'],
    [2000, 'var(--away-indicator)'],
    [Number.POSITIVE_INFINITY, 'var(--dnd-indicator)'],
];

function PerfMetricRow({name, startTime, endTime = 0, extra}: Metric) {
    const duration = Math.round(endTime - startTime);
    return (
        <li className={styles.metric}>
            <h2>{name}</h2>
            <p className={styles.duration} style={{color: DURATION_COLORS.find(([limit]) => duration <= limit)?.[1]}}>
                {duration}ms
            </p>
            <p>{extra}</p>
        </li>
    );
}

/** Lists the durations that were measured since the start of the app. */
export const PerfMetrics = () => (
    <main className="page">
        <ul>
            {PerfMarkerRecorder.getMetrics().map(metric => (
                <PerfMetricRow key={`${metric.name}-${metric.startTime}`} {...metric} />
            ))}
        </ul>
    </main>
);
