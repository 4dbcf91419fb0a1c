import {type ComponentProps, useState} from 'react';

export const FAST_IMAGE_MAX_RETRIES = 3;

interface Props extends Omit<ComponentProps<'img'>, 'onError'> {
    onError?: () => void;
}

/**
 * An image that retries a failed load a few times, and then calls `onError` once. The retries are for all values of
 * `src` together: give another picture another `key`.
 */
export function RetryingImage({alt = '', onError, ...rest}: Props) {
    const [retry, setRetry] = useState(0);
    return (
        <img
            key={retry}
            alt={alt}
            decoding="async"
            onError={() => (retry < FAST_IMAGE_MAX_RETRIES ? setRetry(retry + 1) : onError?.())}
            {...rest}
        />
    );
}
