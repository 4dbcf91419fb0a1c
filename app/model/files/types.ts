/**
 * Plain data about one file: its ids, name, type and size, with dimensions, preview and times that
 * may be absent.
 */
export interface FileInfoRecord {
    id: string;
    user_id: string;
    post_id: string;
    name: string;
    extension: string;
    size: number;
    mime_type: string;
    width?: number;
    height?: number;
    has_preview_image?: boolean;
    /** Base64 data of a small thumbnail. */
    mini_preview?: string | null;
    create_at?: number;
    update_at?: number;
    delete_at?: number;
}
