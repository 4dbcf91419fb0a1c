/** Whether the device can tell its user from others, by a PIN, a finger or a face. */
export const isDeviceSecure = async (): Promise<boolean> =>
    (await globalThis.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable()) ?? false;

/** No browser tells how its device was tampered with. */
export const isTrustedDevice = (): boolean => true;

const SIGNATURES = [-7, -257];

/**
 * Has the device make sure of its user, and fails when the user does not go along. The key that is made on the way is
 * of no use to anyone, and the next one takes its place.
 */
export async function authenticate({reason}: {reason: string}): Promise<void> {
    await navigator.credentials.create({
        publicKey: {
            challenge: crypto.getRandomValues(new Uint8Array(32)),
            rp: {name: 'Corvantis'},
            user: {id: Uint8Array.of(1), name: reason, displayName: reason},
            pubKeyCredParams: SIGNATURES.map(alg => ({type: 'public-key', alg})),
            authenticatorSelection: {authenticatorAttachment: 'platform', userVerification: 'required'},
        },
    });
}
