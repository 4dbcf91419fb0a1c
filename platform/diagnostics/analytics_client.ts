/**
 * Separates the app's event tracking from the library that sends the events; `setup` comes first,
 * because `rudder` drops events tracked before it.
 */
export type Properties = Record<string, unknown>;

/** The client of a product-analytics service. */
export interface AnalyticsClient {
    setup: (writeKey: string, options: {url: string; flushAt: number}) => Promise<void>;
    identify: (id: string, context: Properties) => Promise<void>;
    track: (event: string, properties: Properties, options: {context: Properties; anonymousId: string}) => void;
    reset: () => Promise<void>;
}
