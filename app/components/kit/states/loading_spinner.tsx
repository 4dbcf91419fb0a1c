import {useText} from '@/i18n/use_text';

interface Props {
    size?: 'small' | 'large';
    /** By default, the colour of the text around the spinner. */
    color?: string;
    className?: string;
}

const SIZES_PX = {small: 20, large: 36};

export function LoadingSpinner({size = 'large', color = 'currentColor', className}: Props) {
    const text = useText();
    return (
        <span role="progressbar" aria-label={text('mobile.loading')} className="spinner-place">
            {/* The wrapper is rotated instead of the SVG, which the browser would paint again in each frame. */}
            <span className="spinner">
                <svg
                    viewBox="0 0 24 24"
                    width={SIZES_PX[size]}
                    height={SIZES_PX[size]}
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
