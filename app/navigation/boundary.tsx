import {Component, type ReactNode} from 'react';

interface Props {
    /** Shown in place of what failed. */
    fallback?: ReactNode;
    children: ReactNode;
}

/** Leaves out what fails, so that everything around it stays. */
export class Boundary extends Component<Props, {failed: boolean}> {
    override state = {failed: false};

    static getDerivedStateFromError() {
        return {failed: true};
    }

    override render() {
        return this.state.failed ? this.props.fallback : this.props.children;
    }
}
