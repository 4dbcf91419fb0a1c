import {useText} from '@/i18n/use_text';

interface Props {
    size?: 'small' | 'large';
    /** That of the text around it when left out. */
    color?: string;
    className?: string;
    testID?: string;
}

const PIXELS = {small: 20, large: 36};

export function LoadingSpinner({size = 'large', color = 'currentColor', className, testID}: Props) {
    const text = useText();
    return (
        <span role="progressbar" aria-label={text('mobile.loading')} className="spinner-place" data-testid={testID}>
            {/* An element around the drawing turns: the drawing itself would be painted anew for each frame. */}
            <span className="spinner">
                <svg
                    viewBox="0 0 24 24"
                    width={PIXELS[size]}
                    height={PIXELS[size]}
                    fill="none"
                    stroke={color}
                    strokeWidth={2.5}
                    strokeLinecap="round"
                    className={className}
                    aria-hidden
                >
                    <circle cx={12} cy={12} r={10} opacity={0.2} />
                    <path d="M12 2a10 10 0 0 1 10 10" />
                </svg>
            </span>
        </span>
    );
}
