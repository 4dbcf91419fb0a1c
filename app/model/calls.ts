export interface CallParticipant {
    id: string;
    muted: boolean;
}

export interface VoiceCall {
    /** By user id, in the order in which they joined. */
    participants: Record<string, CallParticipant>;
    channelId: string;
    startTime: number;
    /** The user who shares a screen, or empty. */
    screenOn?: string;
    /** The root post of the call's thread. */
    threadId: string;
}
