import {Component, type ReactNode} from 'react';
import type {PostRecord} from '@/model/posts/types';
import styles from './post.module.css';

interface Props {
    post: PostRecord;
    children: ReactNode;
}

interface State {
    post?: PostRecord;
    isBroken: boolean;
}

/** An error boundary that shows the plain text of a post that fails to render, until the post changes. */
export class PostBoundary extends Component<Props, State> {
    override state: State = {isBroken: false};

    static getDerivedStateFromProps({post}: Props, state: State): State | null {
        return post === state.post ? null : {post, isBroken: false};
    }

    static getDerivedStateFromError() {
        return {isBroken: true};
    }

    override render() {
        const {post, children} = this.props;
        return this.state.isBroken ? <p className={styles.plain}>{String(post.message)}</p> : children;
    }
}
