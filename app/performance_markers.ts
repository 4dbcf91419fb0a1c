export const PERF_MARKERS = {
    START_SINCE_LAUNCH: 'Start Since Launch',
    CHANNEL_RENDER: 'Channel Render',
} as const;

type Marker = (typeof PERF_MARKERS)[keyof typeof PERF_MARKERS];

export interface Metric {
    name: Marker;
    /** 0 for what is measured from the start of the program. */
    startTime: number;
    endTime?: number;
    /** What the case was. */
    extra: string;
}

/** Times the moments that tell how fast the app feels, for a screen that developers can open. */
class Recorder {
    readonly metrics: Metric[] = [];
    /** At most one a name: a new start takes the place of one that never ended. */
    private readonly currentMetrics = new Map<Marker, Metric>();
    private started = false;

    start(names: readonly Marker[] = [], startTime = 0, extras: readonly string[] = []): void {
        names.forEach((name, position) => {
            this.currentMetrics.set(name, {name, startTime: startTime || Date.now(), extra: extras[position] ?? ''});
        });
    }

    end(names: readonly Marker[] = []): void {
        for (const name of names) {
            const metric = this.currentMetrics.get(name);
            if (metric && metric.startTime >= 0) {
                this.metrics.push({...metric, endTime: Date.now()});
                this.currentMetrics.delete(name);
            }
        }
    }

    /** Counts once; later starts of the same program are none. */
    startSinceLaunch(extra = ''): void {
        if (!this.started) {
            this.started = true;
            this.metrics.push({name: PERF_MARKERS.START_SINCE_LAUNCH, startTime: 0, endTime: performance.now(), extra});
        }
    }

    getMetrics(): readonly Metric[] {
        return this.metrics;
    }
}

export const PerfMarkerRecorder = new Recorder();
