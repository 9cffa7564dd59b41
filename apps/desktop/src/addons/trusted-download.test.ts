import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import { afterAll, expect, test } from 'vitest'
import { startAddonSite, testEntry } from '../../testing/stand-ins/addons/addon-site.ts'
import { isSignedWith } from '../runtime/updates/release.ts'
import { planInstall } from './install-plan.ts'
import { withTrustedDownload } from './trusted-download.ts'

const site = await startAddonSite()
afterAll(site.stop)

const files = [site.file('blender.zip', Buffer.alloc(10))]
const sent = { ...testEntry('blender', { files }), version: '99.0', oneLine: 'Sent' }
const signed = site.signed(sent)
const own = DAY_ONE_ADDONS.find(({ id }) => id === 'blender')

test.each<[string, AddonEntry, 'sent' | 'own' | 'none']>([
  ['is signed', signed, 'sent'],
  ['is not signed', sent, 'own'],
  ['was changed after it was signed', { ...signed, version: '100.0' }, 'own'],
  [
    'is signed, but older than the one that ships with Vellora',
    site.signed({ ...sent, version: '1.0' }),
    'own',
  ],
  ['is not signed, and new', { ...sent, id: 'stranger' }, 'none'],
  ["has another Add-on's signature", { ...signed, id: 'stranger' }, 'none'],
  ['is signed, and new', site.signed({ ...sent, id: 'stranger' }), 'sent'],
])('a download that %s comes from where Vellora trusts: %#', (_, entry, from) => {
  const trusted = withTrustedDownload(entry, (text, signature) =>
    isSignedWith(site.environment.VELLORA_UPDATE_KEY, text, signature),
  )
  expect(trusted.oneLine).toBe('Sent')
  const planned = planInstall(trusted)
  if (from === 'none') return expect(planned).toMatchObject({ ok: false })
  expect(planned).toMatchObject({
    plan: { kit: { files: [{ url: (from === 'sent' ? sent : own)?.download?.files[0]?.url }] } },
  })
})
