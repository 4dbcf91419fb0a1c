import {useEffect, useState} from 'react';
import {AppEventEmitter} from '@/model/events';

/**
 * Whether the post has been in view since it was mounted. The list around it has to call `reportVisiblePosts`, or this
 * stays false.
 */
export function useCameIntoView(postId: string): boolean {
    const [cameIntoView, setCameIntoView] = useState(false);
    useEffect(
        () =>
            cameIntoView ? undefined : AppEventEmitter.on('scrolled', posts => posts[postId] && setCameIntoView(true)),
        [cameIntoView, postId],
    );
    return cameIntoView;
}
