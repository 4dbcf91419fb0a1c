import {Component, createContext, type ReactNode} from 'react';

interface Props {
    /** Shown in place of what failed. */
    fallback?: ReactNode;
    children: ReactNode;
}

/** Hears of everything that fails while it is drawn. */
export const FailureContext = createContext<(error: unknown) => void>(() => undefined);

/** Leaves out what fails, so that everything around it stays. */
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
