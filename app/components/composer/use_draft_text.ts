import {useEffect, useState, useSyncExternalStore} from 'react';
import type {DraftTarget} from '@/model/drafts';
import {useStore} from '@/store/react';
import {type DraftText, openDraftText} from './draft_text';

export function useDraftText(target: DraftTarget): DraftText {
    const store = useStore();
    const [draft] = useState(() => openDraftText(store, target));
    useEffect(() => draft.follow(), [draft]);
    return draft;
}

/** Something about the text. A letter that changes nothing about it draws nothing anew. */
export const useWritten = <T extends string | boolean>(draft: DraftText, tell: (text: string) => T): T =>
    useSyncExternalStore(draft.listen, () => tell(draft.read()));
