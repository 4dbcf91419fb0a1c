const TENSION = 68;
const FRICTION = 12;
const FRAME_MS = 1000 / 60;
/** The animation ends when the remaining movement is smaller than this. */
const MIN_AMPLITUDE_PX = 0.25;

/**
 * Returns the position in each frame of a spring animation with 60 frames per second. The initial speed is in pixels
 * per millisecond.
 */
export function getSpringPath(from: number, to: number, speed: number): number[] {
    const damping = FRICTION / 2;
    const frequency = Math.sqrt(TENSION - damping ** 2);
    const displacement = from - to;
    const swing = (speed * 1000 + damping * displacement) / frequency;
    const path = [from];
    for (let seconds = FRAME_MS / 1000; ; seconds += FRAME_MS / 1000) {
        const amplitude = Math.exp(-damping * seconds);
        if (amplitude * Math.hypot(displacement, swing) < MIN_AMPLITUDE_PX) {
            return [...path, to];
        }
        const angle = frequency * seconds;
        path.push(to + amplitude * (displacement * Math.cos(angle) + swing * Math.sin(angle)));
    }
}
