import {type ComponentProps, useState} from 'react';

export const FAST_IMAGE_MAX_RETRIES = 3;

interface Props extends Omit<ComponentProps<'img'>, 'onError'> {
    /** Told once, after the last try. */
    onError?: () => void;
}

/** An image that is loaded anew a few times before it counts as broken. */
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
