/*
 * Plays the part of browser and passkey in WebAuthn tests. Registration hands over the public key
 * in a CBOR attestation, and sign-in signs a challenge with the matching private key. Both use the
 * same key pair, credential id and counter, so a test has to register and sign in with the same
 * object.
 */
import { createHash, generateKeyPairSync, randomBytes, sign } from 'node:crypto';

const sha256 = (data: string | Buffer): Buffer => createHash('sha256').update(data).digest();

/** CBOR encodings of a byte string of 24 to 255 bytes, and of a short text string. */
const bytes = (data: Buffer): Buffer => Buffer.concat([Buffer.from([0x58, data.length]), data]);
/**
 * The length is part of the first byte, so "fmt" starts with 0x63. This form holds up to 23 bytes,
 * and `value.length` equals the byte count only for ASCII.
 */
const text = (value: string): Buffer => Buffer.concat([Buffer.from([0x60 + value.length]), Buffer.from(value)]);

/** A software authenticator with one passkey, which signs challenges as a page on `origin` would. */
export function createTestAuthenticator(rpId: string, origin: string) {
  const { privateKey, publicKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const { x = '', y = '' } = publicKey.export({ format: 'jwk' });
  const id = randomBytes(16);
  let counter = 0;

  const clientData = (type: string, challenge: string) => Buffer.from(JSON.stringify({ type, challenge, origin, crossOrigin: false }));
  /** Flags: 0x01 is "user present", 0x40 is "credential data follows". */
  function authenticatorData(flags: number): Buffer {
    const count = Buffer.alloc(4);
    // The counter rises before it is written, so the first response carries 1 and each later one
    // more. A server may reject a counter that does not grow.
    count.writeUInt32BE(++counter);
    return Buffer.concat([sha256(rpId), Buffer.from([flags]), count]);
  }
  const credential = (response: object) => {
    const name = id.toString('base64url');
    return { id: name, rawId: name, type: 'public-key', clientExtensionResults: {}, response };
  };

  return {
    register(challenge: string) {
      // {1: 2 (EC2), 3: -7 (ES256), -1: 1 (P-256), -2: x, -3: y}
      const key = Buffer.concat([
        Buffer.from([0xa5, 0x01, 0x02, 0x03, 0x26, 0x20, 0x01, 0x21]),
        bytes(Buffer.from(x, 'base64url')),
        Buffer.from([0x22]),
        bytes(Buffer.from(y, 'base64url')),
      ]);
      // After the 37 bytes of authenticator data come a 16-byte authenticator id, the two-byte
      // credential id length (0, 16), the id and the 77-byte key. The total of 148 fits the
      // one-byte length that `bytes` writes.
      const data = Buffer.concat([authenticatorData(0x41), Buffer.alloc(16), Buffer.from([0, id.length]), id, key]);
      // A map of three entries (0xa3). The format "none" goes with an empty statement map (0xa0),
      // so nothing is signed at registration.
      const attestation = [
        Buffer.from([0xa3]),
        text('fmt'),
        text('none'),
        text('attStmt'),
        Buffer.from([0xa0]),
        text('authData'),
        bytes(data),
      ];
      return credential({
        clientDataJSON: clientData('webauthn.create', challenge).toString('base64url'),
        attestationObject: Buffer.concat(attestation).toString('base64url'),
        transports: ['internal'],
      });
    },
    signIn(challenge: string) {
      // Kept in a variable because the signature covers the hash of exactly these bytes, joined to
      // the authenticator data.
      const client = clientData('webauthn.get', challenge);
      const data = authenticatorData(0x01);
      return credential({
        clientDataJSON: client.toString('base64url'),
        authenticatorData: data.toString('base64url'),
        signature: sign('sha256', Buffer.concat([data, sha256(client)]), privateKey).toString('base64url'),
      });
    },
  };
}
