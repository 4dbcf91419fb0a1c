import {useEffect, useState} from 'react';
import {AppEventEmitter} from '@/model/events';

/** Whether a list has had the post in its view. */
export function useCameIntoView(postId: string): boolean {
    const [cameIntoView, setCameIntoView] = useState(false);
    useEffect(
        () =>
            cameIntoView ? undefined : AppEventEmitter.on('scrolled', posts => posts[postId] && setCameIntoView(true)),
        [cameIntoView, postId],
    );
    return cameIntoView;
}
