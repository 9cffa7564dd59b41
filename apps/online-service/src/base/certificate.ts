import { createPrivateKey, randomUUID, X509Certificate } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { writeWhole } from './data-folder.ts'

/** Velloras know the service by its certificate, which therefore lasts as long as the data. */
const LASTS = { notBeforeDate: new Date('2020-01-01'), notAfterDate: new Date('9999-12-31T23:59:59Z') }

/** The service's certificate and its key, in one PEM text. It is made at the first start. */
export async function certificateIn(path: string): Promise<string> {
  if (!existsSync(path)) writeWhole(path, await newCertificate())
  const certificate = readFileSync(path, 'utf8')
  if (isWhole(certificate)) return certificate
  throw new Error(
    `The online service's certificate, ${path}, is damaged. Put it back from a backup, or move it away: then it gets a new one, and others who joined start Vellora with the new address.`,
  )
}

function isWhole(certificate: string): boolean {
  try {
    return new X509Certificate(certificate).checkPrivateKey(createPrivateKey(certificate))
  } catch {
    return false
  }
}

/** Says which certificate answers at an address, for whoever is given the address. */
export function fingerprintOf(certificate: string): string {
  return new X509Certificate(certificate).fingerprint256.replaceAll(':', '')
}

async function newCertificate(): Promise<string> {
  const { generate } = await import('selfsigned')
  // Of two with the same name, whoever trusts both may hold the wrong one against the service.
  const name = `Vellora online service ${randomUUID()}`
  const made = await generate([{ name: 'commonName', value: name }], {
    ...LASTS,
    keyType: 'ec',
    algorithm: 'sha256',
    extensions: [
      // It vouches for nobody but itself, whoever trusts it.
      { name: 'basicConstraints', cA: false },
      { name: 'keyUsage', digitalSignature: true },
      {
        name: 'subjectAltName',
        altNames: [
          { type: 2, value: 'localhost' },
          { type: 7, ip: '127.0.0.1' },
        ],
      },
    ],
  })
  return made.private + made.cert
}
