import type {DraftFile, DraftKey, MessageDraft} from '@/model/drafts';
import type {ById} from '@/utils/records';
import {put} from '@/utils/records';
import type {Handlers} from '../../slice';

export type Drafts = ById<MessageDraft>;

type Files = DraftFile[] | undefined;

const change = (files: Files, clientIds: string[], fields: Partial<DraftFile>) =>
    files?.map(file => (clientIds.includes(file.clientId) ? {...file, ...fields} : file));

/**
 * Creates the handlers for the files of drafts. `keyOf` returns the id of the channel or thread that an action's draft
 * belongs to, or undefined to ignore the action.
 */
export function createDraftFileHandlers(keyOf: (action: DraftKey) => string | undefined) {
    /** A rule that returns no files leaves the drafts unchanged. */
    const on =
        <A extends DraftKey>(rule: (files: Files, action: A) => Files) =>
        (drafts: Drafts, action: A): Drafts => {
            const key = keyOf(action);
            const files = key && rule(drafts[key]?.files, action);
            return files ? put(drafts, key, {...drafts[key], files}) : drafts;
        };

    return {
        SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT: on((files = [], {clientIds}) => [
            ...files,
            ...clientIds.map(file => ({...file, loading: true})),
        ]),
        RETRY_UPLOAD_FILE_FOR_POST: on((files, {clientId}) =>
            change(files, [clientId], {loading: true, failed: false, error: undefined}),
        ),
        RECEIVED_UPLOAD_FILES: on((files, {data}) =>
            files?.map(file => {
                const uploaded = data.find(({clientId}) => clientId === file.clientId);
                return uploaded ? {...uploaded, localPath: file.localPath, loading: false} : file;
            }),
        ),
        UPLOAD_FILES_FAILURE: on((files, {clientIds = [], message}) =>
            change(files, clientIds, {loading: false, failed: true, error: message}),
        ),
        CLEAR_FILES_FOR_POST_DRAFT: on(() => []),
        CLEAR_FAILED_FILES_FOR_POST_DRAFT: on(files => files?.filter(file => !file.failed)),
        REMOVE_FILE_FROM_POST_DRAFT: on((files, {clientId}) => files?.filter(file => file.clientId !== clientId)),
        REMOVE_LAST_FILE_FROM_POST_DRAFT: on(files => files?.slice(0, -1)),
    } satisfies Handlers<Drafts>;
}

/** Creates an empty draft, unless there is a draft already. */
export const createEmptyDraft = (drafts: Drafts, key: string): Drafts =>
    !key || drafts[key] ? drafts : put(drafts, key, {draft: '', cursorPosition: 0, files: []});
