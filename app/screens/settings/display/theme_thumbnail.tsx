/*
 * Draws a small SVG picture from the colours of the theme passed in, so it can show a theme that
 * isn't in use. Later shapes are painted over earlier ones: the background fills the box of 156 by
 * 104, the sidebar covers its left 60 units, and the text lines and markers come on top.
 */
import type {Theme} from '@/model/themes/types';

/**
 * The radius is half the height, which makes the ends round. The middle is 2.5 below `y`: in the
 * second status row, the line at 37.5 is level with the circle centred at 40.
 */
const Line = (props: {x: number; y: number; width: number; fill: string; opacity?: number}) => (
    <rect height={5} rx={2.5} {...props} />
);

/** A miniature of the app in a theme, with the channels on the left and a conversation on the right. */
export const ThemeThumbnail = ({theme}: {theme: Theme}) => (
    <svg viewBox="0 0 156 104" aria-hidden>
        <rect width={156} height={104} fill={theme.centerChannelBg} />
        <rect width={60} height={104} fill={theme.sidebarBg} />
        <Line x={8} y={10} width={32} fill={theme.sidebarText} opacity={0.48} />
        {[theme.onlineIndicator, theme.awayIndicator, theme.dndIndicator].map((color, index) => (
            <g key={color}>
                <circle cx={11} cy={27 + index * 13} r={3} fill={color} />
                <Line x={18} y={24.5 + index * 13} width={28} fill={theme.sidebarText} opacity={0.48} />
            </g>
        ))}
        <rect y={64} width={3} height={13} fill={theme.sidebarTextActiveBorder} />
        <Line x={8} y={68} width={40} fill={theme.sidebarUnreadText} />
        <Line x={8} y={84} width={30} fill={theme.sidebarText} opacity={0.48} />
        <Line x={68} y={10} width={64} fill={theme.centerChannelColor} opacity={0.3} />
        <Line x={68} y={23} width={80} fill={theme.centerChannelColor} opacity={0.16} />
        <Line x={68} y={36} width={72} fill={theme.centerChannelColor} opacity={0.16} />
        <rect x={68} y={50} width={80} height={1} fill={theme.newMessageSeparator} />
        <Line x={68} y={60} width={76} fill={theme.centerChannelColor} opacity={0.16} />
        <rect x={68} y={80} width={36} height={14} rx={4} fill={theme.buttonBg} />
    </svg>
);
