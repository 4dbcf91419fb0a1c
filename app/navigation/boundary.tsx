import {Component, type ReactNode} from 'react';

/** Leaves out what fails, so that everything around it stays. */
export class Boundary extends Component<{children: ReactNode}, {failed: boolean}> {
    override state = {failed: false};

    static getDerivedStateFromError() {
        return {failed: true};
    }

    override render() {
        return this.state.failed ? null : this.props.children;
    }
}
