import {onAppStateChange} from '@platform/app_state';
import {useEffect, useEffectEvent, useState} from 'react';
import {useDispatch, useSelector} from 'react-redux';
import {saveDraft} from '@/actions/drafts/draft_text';
import type {DraftTarget} from '@/model/drafts';
import {selectDraft} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';
import type {AppDispatch} from '@/store/store';

const PAUSE = 200;

/**
 * A draft's text while it is being written. The store has it as soon as the user pauses, leaves the composer or hides the
 * app. What changes in the store shows, unless more was written since.
 */
export function useDraftText(target: DraftTarget) {
    const dispatch = useDispatch<AppDispatch>();
    const stored = useSelector(
        (state: GlobalState) => selectDraft(state, target.channelId, target.rootId)?.draft ?? '',
    );
    const [text, setText] = useState(stored);
    const [saved, setSaved] = useState(stored);
    if (stored !== saved) {
        setSaved(stored);
        if (text === saved) {
            setText(stored);
        }
    }

    const save = () => {
        setSaved(text);
        dispatch(saveDraft(target, text));
    };
    const saveNow = useEffectEvent(() => {
        // What is saved already may have been sent since.
        if (text !== saved) {
            save();
        }
    });
    // biome-ignore lint/correctness/useExhaustiveDependencies: the wait begins anew with each change.
    useEffect(() => {
        const timer = setTimeout(() => saveNow(), PAUSE);
        return () => clearTimeout(timer);
    }, [text]);
    useEffect(() => {
        const stop = onAppStateChange(state => state === 'background' && saveNow(), {first: true});
        return () => {
            stop();
            saveNow();
        };
    }, []);
    return {text, setText, save};
}
