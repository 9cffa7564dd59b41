/** A large video that is cut off five times: what is sent twice, the memory that it takes and how fast it goes. */
import { fork } from 'node:child_process'
import { randomBytes, randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, openAsBlob, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onlineMaking } from '../../apps/desktop/src/making/sources/making-source.ts'
import { onlinePostUpload } from '../../apps/desktop/src/post-upload/post-upload.ts'
import { onlineService } from '../../apps/desktop/src/session/online-service.ts'
import { addDemoPeople } from '../../apps/online-service/src/demo/people.ts'
import { computers, startSession } from '../../apps/online-service/src/domain/people/sessions.ts'
import { livePipeline, TEST_VERSION } from '../../apps/online-service/src/fixtures/test-pipelines.ts'
import { startOnlineService } from '../../apps/online-service/src/service.ts'

type Sending = {
  readonly address: string
  readonly token: string
  readonly postId: string
  readonly folder: string
  /** Sends these parts with nothing around them, to compare with. */
  readonly plainly?: readonly { readonly size: number; readonly url: string }[]
}
type Sent = { readonly grownMib: number; readonly ms: number }

const MIB = 1024 * 1024
const VIDEO_BYTES = 300 * MIB
const CUTS = 5
const PARTS_BETWEEN_CUTS = 6

// This file is also the process that sends, so that its memory is that of sending alone.
if (process.send) process.once('message', sending => void send(sending as Sending))
else await measure()

async function measure(): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'vellora-bench-'))
  writeFileSync(join(folder, 'video.mp4'), randomBytes(VIDEO_BYTES))
  writeFileSync(join(folder, 'cover.jpg'), Buffer.from([0xff, 0xd8, 0xff, 0xe0]))
  const online = await startOnlineService({ dataFolder: join(folder, 'online'), port: 0 })
  const { service, address } = online
  const { noa, bakery } = addDemoPeople(service, '')
  const computerId = randomUUID()
  service.store.insert(computers, { id: computerId, personId: noa.id, name: 'Bench', lastSeenAt: null })
  const token = startSession(service, noa, { computerId })
  const { posts } = livePipeline(service, bakery.id)
  for (const { id } of posts) await onlineMaking(partsOf({ address, token })).pickUp(bakery.id, id)
  const [steady, cutOff] = posts.map(({ id: postId }) => ({ address, token, postId, folder }))
  if (!steady || !cutOff) throw new Error('There is no Post to send.')

  const plainly = service.uploads.links('plain', VIDEO_BYTES, { pageId: bakery.id, personId: noa.id }).parts
  const plain = await sendInProcess({ ...steady, plainly }).sent
  const whole = await sendInProcess(steady).sent
  const taken: string[] = []
  const { takePart } = service.uploads
  let cut = () => {}
  service.uploads.takePart = async (uploadId, partNumber, bytes) => {
    const part = await takePart(uploadId, partNumber, bytes)
    if (part) taken.push(`${uploadId}/${partNumber}`)
    if (taken.length % PARTS_BETWEEN_CUTS === 0) cut()
    return part
  }
  for (let cuts = 0; cuts < CUTS; cuts += 1) {
    const { sender, sent } = sendInProcess(cutOff)
    // The next part is on its way by then.
    cut = () => void setTimeout(() => sender.kill('SIGKILL'), 20)
    if (await sent) throw new Error('It was sent before it could be cut off.')
  }
  cut = () => {}
  const last = await sendInProcess(cutOff).sent
  await online.stop()
  rmSync(folder, { recursive: true, force: true })
  if (!plain || !whole || !last) throw new Error('The video did not arrive.')

  const twice = taken.length - new Set(taken).size
  const grownMib = Math.max(whole.grownMib, last.grownMib)
  console.log(`cut off ${CUTS} times: ${twice} held parts were sent again (aim: none)`)
  console.log(`memory grew by ${grownMib.toFixed(0)} MiB (aim: below 100)`)
  console.log(`${(whole.ms / plain.ms).toFixed(2)} times as long as the same parts sent plainly`)
  if (twice > 0 || grownMib >= 100) process.exitCode = 1
}

function sendInProcess(sending: Sending) {
  const sender = fork(import.meta.filename)
  let figures: Sent | undefined
  sender.on('message', message => {
    figures = message as Sent
  })
  sender.send(sending)
  return { sender, sent: once(sender, 'exit').then(() => figures) }
}

async function send(sending: Sending): Promise<void> {
  const startMib = process.memoryUsage().rss / MIB
  const startedAt = performance.now()
  await (sending.plainly ? sendPlainly(sending.folder, sending.plainly) : sendPost(sending))
  const peakMib = process.resourceUsage().maxRSS / 1024
  process.send?.({ grownMib: peakMib - startMib, ms: performance.now() - startedAt } satisfies Sent)
  process.disconnect()
}

async function sendPost(sending: Sending): Promise<void> {
  const { postId, folder } = sending
  await onlinePostUpload(partsOf(sending)).send({
    postId,
    version: 1,
    video: join(folder, 'video.mp4'),
    cover: join(folder, 'cover.jpg'),
    facts: TEST_VERSION,
  })
}

async function sendPlainly(folder: string, parts: NonNullable<Sending['plainly']>): Promise<void> {
  const video = await openAsBlob(join(folder, 'video.mp4'))
  let start = 0
  for (const { size, url } of parts) {
    await fetch(url, { method: 'PUT', body: await video.slice(start, start + size).arrayBuffer() })
    start += size
  }
}

function partsOf({ address, token }: Pick<Sending, 'address' | 'token'>) {
  const service = onlineService({ baseUrl: address, timeoutMs: 30_000 })
  return { service, vault: { get: async () => token }, allowLoopback: address }
}
