import {useRef, useState} from 'react';
import {useText} from '@/i18n/use_text';
import {failureText} from '@/model/failure_text';
import {HalvaneShare} from './halvane_share';
import type {SharePayload} from './send_share';
import {updateDraft} from './share_draft';

/**
 * Returns functions that send the share and cancel that, and the state of the sending. `progress` goes from 0 to 1, and
 * is undefined before an attempt and after a failed one. Once the share is posted, `sentTo` is the id of its channel.
 */
export function useSending() {
    const text = useText();
    const abort = useRef(new AbortController());
    const [progress, setProgress] = useState<number>();
    const [error, setError] = useState<string>();
    const [sentTo, setSentTo] = useState('');

    const cancel = () => {
        abort.current.abort();
        updateDraft({senderId: undefined});
        setProgress(undefined);
    };
    const send = async (payload: SharePayload) => {
        abort.current = new AbortController();
        const {signal} = abort.current;
        setError(undefined);
        setProgress(0);
        const {data, error: failure} = await HalvaneShare.close(payload, {signal, onProgress: setProgress});
        if (data && signal.aborted) {
            setError(text('mobile.share_extension.already_sent'));
        } else if (data) {
            setSentTo(data.channel_id);
        } else if (!signal.aborted) {
            cancel();
            setError(failureText(text, failure));
        }
    };
    return {send, cancel, progress, error, sentTo};
}
