/*
 * Provokes the different failures of opening a document and compares the alerts that two users
 * were shown, in order.
 */
import {expect, it} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {openDocument, showDocument} from './open_document';

const {controls, signIn} = await startChat();

it('tells why a document can’t be opened', async () => {
    const file = {id: 'plan', name: 'plan.pdf', extension: 'pdf'};
    const ada = await signIn('ada');
    await ada.dispatch(openDocument(file));
    controls.answerWithPage('GET /files/:id', 200);
    // The size matters: a web page in place of the file is only noticed when its length differs
    // from a known `size`.
    await ada.dispatch(openDocument({...file, size: 5}));
    await ada.dispatch(showDocument(file, new File(['<p>'], file.name, {type: 'application/pdf'})));
    // Changed before Ben signs in, and checked before any download starts.
    controls.changeConfig({EnableMobileFileDownload: 'false'});
    const ben = await signIn('ben');
    await ben.dispatch(openDocument(file));
    expect([...ada.told, ...ben.told]).toMatchObject([
        {title: 'mobile.downloader.failed_title'},
        {title: 'mobile.downloader.failed_title'},
        {title: 'mobile.document_preview.failed_title', values: {fileType: 'PDF'}},
        {title: 'mobile.downloader.disabled_title'},
    ]);
});
