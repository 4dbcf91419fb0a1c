import {Component, createContext, type ReactNode} from 'react';

interface Props {
    /** Shown if rendering fails. Null shows nothing. */
    fallback?: ReactNode;
    children: ReactNode;
}

/** Gets an error that a boundary has caught. It is fatal if there is no fallback to show. */
export type FailureHandler = (error: unknown, isFatal: boolean) => void;

/** The handler of all boundaries. In the app, it reports the errors, and offers a restart after a fatal one. */
export const FailureContext = createContext<FailureHandler>(() => undefined);

/** Catches rendering errors: shows `fallback` in place of the children, and passes the error to `FailureContext`. */
export class Boundary extends Component<Props, {hasFailed: boolean}> {
    static override contextType = FailureContext;
    declare context: FailureHandler;
    override state = {hasFailed: false};

    static getDerivedStateFromError() {
        return {hasFailed: true};
    }

    override componentDidCatch(error: unknown) {
        this.context(error, this.props.fallback === undefined);
    }

    override render() {
        return this.state.hasFailed ? this.props.fallback : this.props.children;
    }
}
