/*
 * Checks how a post's files are split for the gallery, and which URL each image gets.
 */
import {expect, it} from 'vitest';
import {splitForGallery} from './gallery';

it('lists images first, with the URL of the preview, the GIF or the local file', () => {
    const files = [
        {id: 'a', name: 'plan.pdf'},
        {id: 'b', name: 'b.png', has_preview_image: true},
        {id: 'c', name: 'c.gif'},
        {id: 'd', name: 'd.png', type: 'image/png', localPath: 'blob:d'},
        {id: 'e', name: 'clip.mp4'},
    ];
    const server = {getFileUrl: (id: string) => `/${id}`, getFilePreviewUrl: (id: string) => `/${id}/preview`};
    const {images, others} = splitForGallery(files, server);
    // The GIF has no preview flag but still counts as an image. A local path wins over both server
    // URLs.
    expect(images.map(({uri}) => uri)).toEqual(['/b/preview', '/c', 'blob:d']);
    expect(others).toEqual([files[0], files[4]]);
});
