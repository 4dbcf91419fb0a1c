import type {TextChanges, Texts} from '@platform/storage';
import {fileShape, postShape} from '@/client/response_shapes';
import {id as idShape, list, number, optional, record, type Shape, table, text as textShape} from '@/client/shape';
import {type DraftFile, type MessageDraft, withoutEmpty} from '@/model/drafts';
import type {FileInfoRecord} from '@/model/files/types';
import type {PostRecord} from '@/model/posts/types';
import type {RecentSearch} from '@/model/search';
import {parseJson} from '@/utils/json';
import {type ById, sameContent} from '@/utils/records';
import type {Action} from '../actions';
import {findUnsentPosts} from '../cleanup/kept_posts';
import {getSentPostId} from '../selectors/posts/posts';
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

const unsentPostShape = optional(record<UnsentPost>({post: postShape, files: list(fileShape)}));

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

/**
 * Creates the actions that store an unsent post as failed, so that the user can send it again. Without one, removes it.
 * Also removes it if the server has it: the tab that was sending it may have been closed before the answer.
 */
function createUnsentPostActions(state: GlobalState, id: string, unsent?: UnsentPost): Action[] {
    const stored = state.entities.posts.posts.get(id);
    if (!unsent || getSentPostId(state, id)) {
        return stored?.id && stored.failed ? [{type: 'POST_REMOVED', data: stored}] : [];
    }
    const post = {...unsent.post, failed: true};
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
 * again. `isLive` says that the entries come from another tab. Posts that it is still sending are not stored then,
 * and failed copies of them are removed. Those that this tab is sending stay, even if the other one has sent them again.
 */
export function createLocalDataActions(state: GlobalState, changes: TextChanges, isLive: boolean): Action[] {
    const data: Record<string, ById<unknown>> = {};
    const posts: Action[] = [];
    const sending = isLive ? state.entities.posts.pendingPostIds : [];
    for (const [name, text] of changes) {
        const kind = name.slice(0, name.indexOf('/'));
        const id = name.slice(kind.length + 1);
        const value = text === undefined ? undefined : parseJson(text);
        if (kind !== 'unsentPosts') {
            data[kind] = {...data[kind], [id]: value};
        } else if (!sending.includes(id)) {
            const unsent = unsentPostShape(value);
            posts.push(...createUnsentPostActions(state, id, isLive && !unsent?.post.failed ? undefined : unsent));
        }
    }
    return [{type: 'RECEIVED_LOCAL_DATA', data: localDataShape(data)}, ...posts];
}

const readDraft = (text = '') => {
    const {draft, files = []} = optional(draftShape)(parseJson(text)) ?? {};
    return {lines: draft ? draft.split('\n') : [], files};
};

type Draft = ReturnType<typeof readDraft>;

/** The texts of this tab and of another one, now and before the last change of each. */
interface DraftVersions {
    own: TextChanges;
    ownBefore: TextChanges;
    theirs: TextChanges;
    theirsBefore: TextChanges;
}

/**
 * Joins the drafts that two tabs have changed at the same time, for example because each has returned an unsent
 * message to the text box. Lines and files that one of them has removed, for example by sending them, stay removed.
 * Returns the drafts that the other tab doesn't have yet.
 */
export function joinDrafts({own, ownBefore, theirs, theirsBefore}: DraftVersions): Texts {
    const joined: Texts = new Map();
    for (const [name, text] of theirs) {
        if (!/^(channel|thread)Drafts/.test(name)) {
            continue;
        }
        const [mine, mineBefore] = [readDraft(own.get(name)), readDraft(ownBefore.get(name))];
        const [other, otherBefore] = [readDraft(text), readDraft(theirsBefore.get(name))];
        const join = <T>(pick: (draft: Draft) => T[], keyOf: (item: T) => unknown = item => item): T[] => {
            const has = (draft: Draft, item: T) => pick(draft).some(known => keyOf(known) === keyOf(item));
            const added = pick(mine).filter(item => item && !has(otherBefore, item) && !has(other, item));
            const isRemoved = (item: T) => !has(mine, item) && has(mineBefore, item) && has(otherBefore, item);
            return [...added, ...pick(other).filter(item => !isRemoved(item))];
        };
        const lines = join(draft => draft.lines);
        const files = join(
            draft => draft.files,
            file => file.clientId,
        );
        if (!sameContent({lines, files}, other)) {
            joined.set(name, JSON.stringify({draft: lines.join('\n'), files}));
        }
    }
    return joined;
}
