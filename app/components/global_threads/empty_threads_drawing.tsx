/** A person with two empty speech bubbles. */
export const EmptyThreadsDrawing = () => (
    <svg viewBox="0 0 228 201" width={228} height={201} fill="none" aria-hidden>
        <circle cx={114} cy={101} r={96} fill="var(--fill)" />
        <path d="M36 158h156" stroke="var(--line)" strokeWidth={3} strokeLinecap="round" />
        <path d="M74 157c0-30 14-48 38-48s38 18 38 48Z" fill="var(--accent)" />
        <path d="M101 96h22v16c0 7-22 7-22 0Z" fill="#8d6548" />
        <circle cx={112} cy={82} r={21} fill="#a87b5b" />
        <path d="M90 84c-4-20 8-31 23-31 14 0 26 11 21 31-3-9-9-14-17-15-9 3-20 4-27 15Z" fill="#4a3426" />
        <path
            d="M104 88c3 5 13 5 16 0M101 80h5m12 0h5"
            stroke="#4a3426"
            strokeWidth={2}
            strokeLinecap="round"
            strokeLinejoin="round"
        />
        <path d="M84 157c2-14 6-22 12-26m44 26c-2-14-6-22-12-26" stroke="var(--ground)" strokeWidth={2} opacity={0.5} />
        <path
            d="M150 38h40a8 8 0 0 1 8 8v20a8 8 0 0 1-8 8h-24l-12 11v-11h-4a8 8 0 0 1-8-8V46a8 8 0 0 1 8-8Z"
            fill="#ffbc1f"
        />
        <path
            d="M34 62h30a7 7 0 0 1 7 7v16a7 7 0 0 1-7 7h-3v9l-10-9H34a7 7 0 0 1-7-7V69a7 7 0 0 1 7-7Z"
            fill="var(--ground)"
            stroke="var(--line)"
            strokeWidth={2}
        />
    </svg>
);
