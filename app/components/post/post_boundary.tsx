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

/** Shows the bare text of a post that can't be drawn, until another version of it comes. */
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
