import {openURL} from '@platform/open_url';
import {emptyFunction} from '@/utils/empty_function';

export const emptyErrorHandlingFunction = (_error: unknown): void => undefined;

/** Opens a link outside the app. Returns before that is done; without `onError`, a failure is ignored. */
export function tryOpenURL(
    url: string,
    onError: (error: unknown) => void = emptyErrorHandlingFunction,
    onSuccess: () => void = emptyFunction,
): void {
    openURL(url).then(onSuccess).catch(onError);
}
