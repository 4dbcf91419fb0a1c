import {Component, createContext, type ReactNode} from 'react';

interface Props {
    /** Shown if rendering fails. */
    fallback?: ReactNode;
    children: ReactNode;
}

/** The function that gets the errors caught by all boundaries. In the app, it reports them and offers a restart. */
export const FailureContext = createContext<(error: unknown) => void>(() => undefined);

/** Catches rendering errors: shows `fallback` in place of the children, and passes the error to `FailureContext`. */
export class Boundary extends Component<Props, {hasFailed: boolean}> {
    static override contextType = FailureContext;
    declare context: (error: unknown) => void;
    override state = {hasFailed: false};

    static getDerivedStateFromError() {
        return {hasFailed: true};
    }

    override componentDidCatch(error: unknown) {
        this.context(error);
    }

    override render() {
        return this.state.hasFailed ? this.props.fallback : this.props.children;
    }
}
