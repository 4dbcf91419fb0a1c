import {type Metric, PerfMarkerRecorder} from '@/performance_markers';
import styles from './perf_metrics.module.css';

/** The colour for what takes up to so many milliseconds. */
const GRADES: ReadonlyArray<[limit: number, color: string]> = [
    [500, 'var(--online-indicator)'],
    [2000, 'var(--away-indicator)'],
    [Number.POSITIVE_INFINITY, 'var(--dnd-indicator)'],
];

function PerfMetricRow({name, startTime, endTime = 0, extra}: Metric) {
    const duration = Math.round(endTime - startTime);
    return (
        <li className={styles.metric}>
            <h2>{name}</h2>
            <p className={styles.duration} style={{color: GRADES.find(([limit]) => duration <= limit)?.[1]}}>
                {duration}ms
            </p>
            <p>{extra}</p>
        </li>
    );
}

/** How fast the app has felt since it was started. */
export const PerfMetrics = () => (
    <main className="page">
        <ul>
            {PerfMarkerRecorder.getMetrics().map(metric => (
                <PerfMetricRow key={`${metric.name}-${metric.startTime}`} {...metric} />
            ))}
        </ul>
    </main>
);
