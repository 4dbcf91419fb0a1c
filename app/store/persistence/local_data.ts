import type {TextChanges, Texts} from '@platform/storage';
import {fileShape, postShape} from '@/client/response_shapes';
import {id as idShape, list, number, optional, record, type Shape, table, text as textShape} from '@/client/shape';
import {type DraftFile, type MessageDraft, withoutEmpty} from '@/model/drafts';
import type {FileInfoRecord} from '@/model/files/types';
import type {PostRecord} from '@/model/posts/types';
import type {RecentSearch} from '@/model/search';
import {parseJson} from '@/utils/json';
import type {ById} from '@/utils/records';
import type {Action} from '../actions';
import {findUnsentPosts} from '../cleanup/kept_posts';
import {isCollapsedThreadsEnabled} from '../selectors/settings/preferences';
import type {GlobalState, ViewsState} from '../state';

/**
 * The data that exists only on this device, apart from unsent posts. All other stored data is a copy of the server's.
 */
export interface LocalData {
    channelDrafts: ById<MessageDraft>;
    threadDrafts: ById<MessageDraft>;
    formTexts: ViewsState['formTexts'];
    recentSearches: ById<RecentSearch[]>;
    settings: Partial<Pick<ViewsState, 'announcement' | 'recentEmojis'>>;
}

/** The changed entries. Removed entries are undefined. */
export type LocalDataChanges = {[Kind in keyof LocalData]?: Partial<LocalData[Kind]>};

interface UnsentPost {
    post: PostRecord;
    files: FileInfoRecord[];
}

/** Replaces damaged entries by undefined, which removes them. */
const entries = <T>(shape: Shape<T>) => optional(table(optional(shape)));

const draftShape = record<MessageDraft>({
    draft: optional(textShape),
    cursorPosition: optional(number),
    files: optional(list(record<DraftFile>({clientId: idShape}))),
});

const localDataShape = record<LocalDataChanges>({
    channelDrafts: entries(draftShape),
    threadDrafts: entries(draftShape),
    formTexts: entries(table(textShape)),
    recentSearches: entries(list(record<RecentSearch>({terms: textShape}))),
    settings: optional(record({announcement: optional(textShape), recentEmojis: optional(list(textShape))})),
});

const unsentPostShape = optional(
    record<UnsentPost>({
        post: value => record<PostRecord>({file_ids: optional(list(idShape))})(postShape(value)),
        files: list(fileShape),
    }),
);

/**
 * Returns the fields of the state that contain local data. If all are the same objects, the local data has not changed.
 */
export const getLocalDataInputs = ({entities, views}: GlobalState): unknown[] => [
    views.channel.drafts,
    views.thread.drafts,
    views.formTexts,
    views.announcement,
    views.recentEmojis,
    entities.search.recent,
    ...findUnsentPosts(entities.posts.posts),
];

/** Returns each entry, and each unsent post with its files, as JSON text, by a name such as "channelDrafts/id". */
export function serializeLocalData({entities, views}: GlobalState): Texts {
    const {announcement, recentEmojis} = views;
    const withFiles = (post: PostRecord): UnsentPost => ({
        post,
        files: (post.file_ids ?? []).flatMap(id => entities.files.files.get(id) ?? []),
    });
    const data = {
        channelDrafts: withoutEmpty(views.channel.drafts),
        threadDrafts: withoutEmpty(views.thread.drafts),
        formTexts: views.formTexts,
        recentSearches: entities.search.recent,
        settings: {announcement, recentEmojis},
        unsentPosts: Object.fromEntries(findUnsentPosts(entities.posts.posts).map(post => [post.id, withFiles(post)])),
    } satisfies LocalData & {unsentPosts: ById<UnsentPost>};
    return new Map(
        Object.entries(data).flatMap(([kind, entries]) =>
            Object.entries(entries).map(([id, value]): [string, string] => [`${kind}/${id}`, JSON.stringify(value)]),
        ),
    );
}

/** Whether the store has the server's copy of a post that has this temporary id on the device. */
const isSent = ({entities}: GlobalState, pendingId: string): boolean =>
    [...entities.posts.posts.values()].some(post => post.pending_post_id === pendingId && post.id !== pendingId);

/**
 * Creates the actions that store an unsent post as failed, so that the user can send it again. Without one, removes it.
 * Also removes it if the server has it: the window that was sending it may have been closed before the answer.
 */
function createUnsentPostActions(state: GlobalState, id: string, unsent?: UnsentPost): Action[] {
    const stored = state.entities.posts.posts.get(id);
    if (!unsent || isSent(state, id)) {
        return stored?.id && stored.failed ? [{type: 'POST_REMOVED', data: stored}] : [];
    }
    const post = {...unsent.post, failed: true, ownPost: false};
    return [
        {type: 'RECEIVED_FILES_FOR_POST', postId: id, data: unsent.files},
        {
            type: 'RECEIVED_NEW_POST',
            data: post,
            features: {collapsedThreadsEnabled: isCollapsedThreadsEnabled(state)},
        },
        // Removes it from the posts that are being sent.
        {type: 'RECEIVED_POST', data: {...post, update_at: post.update_at + 1}},
    ];
}

/**
 * Creates the actions that store serialized entries. Unsent posts are stored as failed, so that the user can send them
 * again. `isLive` says that the entries come from another window. Posts that it is still sending are not stored then,
 * and failed copies of them are removed.
 */
export function createLocalDataActions(state: GlobalState, changes: TextChanges, isLive: boolean): Action[] {
    const data: Record<string, ById<unknown>> = {};
    const posts: Action[] = [];
    for (const [name, text] of changes) {
        const kind = name.slice(0, name.indexOf('/'));
        const id = name.slice(kind.length + 1);
        const value = text === undefined ? undefined : parseJson(text);
        if (kind === 'unsentPosts') {
            const unsent = unsentPostShape(value);
            posts.push(...createUnsentPostActions(state, id, isLive && !unsent?.post.failed ? undefined : unsent));
        } else {
            data[kind] = {...data[kind], [id]: value};
        }
    }
    return [{type: 'RECEIVED_LOCAL_DATA', data: localDataShape(data)}, ...posts];
}

const readDraft = (text = '') => {
    const {draft = '', files = []} = optional(draftShape)(parseJson(text)) ?? {};
    return {lines: draft.split('\n'), files};
};

/**
 * Joins the drafts that two windows have changed at the same time, for example because each has returned an unsent
 * message to the text box. `own` are the texts of this window, `changes` the new texts of the other window, and
 * `replaced` its texts before. Leaves out drafts to which this window has added nothing.
 */
export function joinDrafts(own: Texts, changes: TextChanges, replaced: TextChanges = own): Texts {
    const joined: Texts = new Map();
    const drafts = [...changes].filter(([name]) => /^(channel|thread)Drafts/.test(name));
    for (const [name, text] of drafts) {
        const theirs = readDraft(text);
        const known = [readDraft(replaced.get(name)), theirs];
        const {lines, files} = readDraft(own.get(name));
        const newLines = lines.filter(line => line && !known.some(draft => draft.lines.includes(line)));
        const newFiles = files.filter(
            ({clientId}) => !known.some(draft => draft.files.some(file => file.clientId === clientId)),
        );
        if (newLines.length + newFiles.length) {
            const draft = [...newLines, ...theirs.lines].join('\n');
            joined.set(name, JSON.stringify({draft, files: [...newFiles, ...theirs.files]}));
        }
    }
    return joined;
}
