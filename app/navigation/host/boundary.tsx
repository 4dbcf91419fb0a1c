import {Component, createContext, type ReactNode} from 'react';

interface Props {
    /** Shown if rendering fails. */
    fallback?: ReactNode;
    children: ReactNode;
}

/** Gets the errors of all boundaries. */
export const FailureContext = createContext<(error: unknown) => void>(() => undefined);

/** Catches rendering errors, so that the rest of the app stays usable. */
export class Boundary extends Component<Props, {failed: boolean}> {
    static override contextType = FailureContext;
    declare context: (error: unknown) => void;
    override state = {failed: false};

    static getDerivedStateFromError() {
        return {failed: true};
    }

    override componentDidCatch(error: unknown) {
        this.context(error);
    }

    override render() {
        return this.state.failed ? this.props.fallback : this.props.children;
    }
}
