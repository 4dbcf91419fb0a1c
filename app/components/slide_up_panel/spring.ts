const TENSION = 68;
const FRICTION = 12;
const FRAME = 1000 / 60;
const STILL = 0.25;

/** The places, frame by frame, of something that a spring pulls to its target; speed in pixels a millisecond. */
export function springPath(from: number, to: number, speed: number): number[] {
    const damping = FRICTION / 2;
    const frequency = Math.sqrt(TENSION - damping ** 2);
    const stretch = from - to;
    const swing = (speed * 1000 + damping * stretch) / frequency;
    const path = [from];
    for (let seconds = FRAME / 1000; ; seconds += FRAME / 1000) {
        const amplitude = Math.exp(-damping * seconds);
        if (amplitude * Math.hypot(stretch, swing) < STILL) {
            return [...path, to];
        }
        const angle = frequency * seconds;
        path.push(to + amplitude * (stretch * Math.cos(angle) + swing * Math.sin(angle)));
    }
}
