import {Alert} from '@/navigation/alert';

interface Result {
    data?: unknown;
    error?: unknown;
}

const FORBIDDEN = 403;

/** Shows the error of the first result that failed because of a missing permission. */
export function alertErrorIfInvalidPermissions(results: Result | readonly Result[]): void {
    const errors = [results].flat().map(({error}) => error as {status_code?: number; message?: string} | undefined);
    const refusal = errors.find(error => error?.status_code === FORBIDDEN);
    if (refusal) {
        Alert.alert(refusal.message ?? '');
    }
}
