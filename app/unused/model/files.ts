import type {AnyFile} from '@/model/files/files';
import {General} from '@/model/general';
import {collator} from '@/utils/collation';

/** Sorts the given array in place: by upload time, then by name. */
export function sortFileInfos<F extends AnyFile>(files: F[] = [], locale: string = General.DEFAULT_LOCALE): F[] {
    const {compare} = collator(locale);
    return files.sort((a, b) => (a.create_at ?? 0) - (b.create_at ?? 0) || compare(a.name ?? '', b.name ?? ''));
}
