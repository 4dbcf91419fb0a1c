import {useEffect, useState} from 'react';
import {AppEventEmitter} from '@/model/events';

/** Whether the post has been in view since it was mounted. */
export function useCameIntoView(postId: string): boolean {
    const [cameIntoView, setCameIntoView] = useState(false);
    useEffect(
        () =>
            cameIntoView ? undefined : AppEventEmitter.on('scrolled', posts => posts[postId] && setCameIntoView(true)),
        [cameIntoView, postId],
    );
    return cameIntoView;
}
