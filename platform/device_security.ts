import {waitUntilShown} from './app_state';

/** Whether the device has a screen lock that the page can ask for, such as a PIN, fingerprint or face recognition. */
export const isDeviceSecure = async (): Promise<boolean> =>
    (await globalThis.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable()) ?? false;

/** Always true, because browsers can't detect a modified system. */
export const isTrustedDevice = (): boolean => true;

const SIGNATURE_ALGORITHMS = [-7, -257];

/**
 * Asks for the device's PIN, fingerprint or face. Throws if the user cancels. Browsers do that only while creating a
 * key, which gets the reason as its name and is never used. The next call replaces it.
 */
export async function authenticate({reason}: {reason: string}): Promise<void> {
    // The app can reload in the background, where browsers refuse the prompt.
    await waitUntilShown();
    await navigator.credentials.create({
        publicKey: {
            challenge: crypto.getRandomValues(new Uint8Array(32)),
            rp: {name: 'Corvantis'},
            user: {id: Uint8Array.of(1), name: reason, displayName: reason},
            pubKeyCredParams: SIGNATURE_ALGORITHMS.map(alg => ({type: 'public-key', alg})),
            authenticatorSelection: {authenticatorAttachment: 'platform', userVerification: 'required'},
        },
    });
}
