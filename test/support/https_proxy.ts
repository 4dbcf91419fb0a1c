import {createHash, X509Certificate} from 'node:crypto';
import {type AddressInfo, connect} from 'node:net';
import {createServer} from 'node:tls';
import {createSelfSignedCertificate, HashAlgorithm, SignatureAlgorithm} from 'werift';

const HOSTNAME = 'chat.example.test';
export const PUBLIC_URL = `https://${HOSTNAME}`;

/**
 * Starts an https proxy for the HTTP server that is given to `forwardTo`, with a new certificate. Chromium with the returned
 * `switches` finds the proxy at `PUBLIC_URL`, and accepts the certificate.
 */
export async function startHttpsProxy() {
    const {certPem: cert, keyPem: key} = await createSelfSignedCertificate({
        hash: HashAlgorithm.sha256_4,
        signature: SignatureAlgorithm.ecdsa_3,
    });
    let target: URL;
    const proxy = createServer({cert, key}, browser => {
        const server = connect(Number(target.port), target.hostname);
        browser.pipe(server).pipe(browser);
        browser.on('error', () => server.destroy()).on('close', () => server.destroy());
        server.on('error', () => browser.destroy()).on('close', () => browser.destroy());
    });
    await new Promise<void>(resolve => proxy.listen(0, '127.0.0.1', resolve));
    const publicKey = new X509Certificate(cert).publicKey.export({type: 'spki', format: 'der'});
    return {
        switches: [
            `--host-resolver-rules=MAP ${HOSTNAME} 127.0.0.1:${(proxy.address() as AddressInfo).port}`,
            `--ignore-certificate-errors-spki-list=${createHash('sha256').update(publicKey).digest('base64')}`,
        ],
        forwardTo(url: string): void {
            target = new URL(url);
        },
    };
}
