export const PERF_MARKERS = {
    START_SINCE_LAUNCH: 'Start Since Launch',
    CHANNEL_RENDER: 'Channel Render',
} as const;

type Marker = (typeof PERF_MARKERS)[keyof typeof PERF_MARKERS];

export interface Metric {
    name: Marker;
    /** 0 if the measurement begins with the start of the app. */
    startTime: number;
    endTime?: number;
    /** A note for the developer, such as the name of the opened channel. */
    extra: string;
}

class Recorder {
    readonly metrics: Metric[] = [];
    /** The running measurements. Starting one again replaces the previous one. */
    private readonly currentMetrics = new Map<Marker, Metric>();
    private started = false;

    /** Starts measurements, by default at the current time. `extras` has a note for each of them. */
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

    /** Records the time since the app was started. Later calls do nothing. */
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

/** Measures how long the app takes to start and to show a channel. A screen for developers lists the results. */
export const PerfMarkerRecorder = new Recorder();
