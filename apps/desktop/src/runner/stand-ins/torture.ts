import { execFileSync, fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { isCostTool } from '@vellora/records/costs/cost-tools.ts'
import { spentOnTool } from '@vellora/records/making/cost-approval.ts'
import { readJournal } from '../run/journal-file.ts'
import type { Sale, SellingTool } from './paid-tool.ts'
import { type SmallDisk, smallDisk } from './small-disk.ts'
import { type PaidToolStandIn, startPaidTool } from './start-paid-tool.ts'
import { misbehave, type Random, randomFrom, torment } from './torments.ts'
import type { TorturedOrder, TorturedWord } from './tortured-making.ts'

/** What must be none after every round. */
export const HARM = {
  paidTwice: 'orders paid twice',
  creditsMissing: 'Posts with spent credits missing from the journal',
  journalsUnreadable: 'journals that do not read',
  processesLeft: 'processes left running',
  neverEnded: 'Posts that never ended',
} as const

/** What the makings went through. */
export const SUFFERED = {
  starts: 'makings started',
  kills: 'killed',
  fullDisks: 'times the disk was full',
  faults: 'answers lost, late, doubled or wrong',
  timesAway: 'times the service was away',
  sales: 'things sold',
  repeatedByMember: "unanswered orders at ElevenLabs repeated on the Member's word",
} as const

export type TortureFigures = Record<keyof typeof HARM | keyof typeof SUFFERED, number>

const NONE: Readonly<TortureFigures> = {
  paidTwice: 0,
  creditsMissing: 0,
  journalsUnreadable: 0,
  processesLeft: 0,
  neverEnded: 0,
  starts: 0,
  kills: 0,
  fullDisks: 0,
  faults: 0,
  timesAway: 0,
  sales: 0,
  repeatedByMember: 0,
}

export type TortureParts = {
  readonly rounds: number
  readonly seed: number
  /** How many Posts are made side by side. */
  readonly atOnce?: number
  readonly say?: (line: string) => void
}

type Place = { readonly folder: string; readonly disk: SmallDisk; readonly shop: PaidToolStandIn }

const MOST_STARTS = 40
/** After so many starts of a Post, nothing goes wrong any more. */
const CRUEL_STARTS = 5
/** How long the programs of a making may take to end after it. */
const GRACE_MS = 2000
/** Names the Post in the environment of all that its making starts. */
const MARK = 'VELLORA_TORTURED_POST'
/** Has the many processes start in half the time. */
const CODE_CACHE = join(tmpdir(), `vellora-torture-code-${process.pid}`)
const TOOLS: readonly SellingTool[] = ['elevenlabs', 'higgsfield']

/** Makes one Post a round, with everything going wrong, and starts it again until it is handed in. */
export async function torture({ rounds, seed, atOnce = 1, say }: TortureParts): Promise<TortureFigures> {
  const figures = { ...NONE }
  let next = 1
  async function work() {
    const folder = mkdtempSync(join(tmpdir(), 'vellora-torture-'))
    const place: Place = { folder, disk: smallDisk(folder), shop: await startPaidTool() }
    try {
      while (next <= rounds) {
        const round = next
        next += 1
        const found = { ...NONE }
        await torturePost(place, join(folder, `post-${round}`), randomFrom(seed * 100_003 + round), found)
        for (const name of namesOf(figures)) figures[name] += found[name]
        const harm = namesOf(HARM).filter(name => found[name] > 0)
        if (harm.length > 0) say?.(`Round ${round}: ${harm.map(name => HARM[name]).join(', ')}`)
      }
    } finally {
      await place.shop.stop()
      place.disk.remove()
      rmSync(folder, { recursive: true, force: true })
    }
  }
  await Promise.all(Array.from({ length: atOnce }, work))
  rmSync(CODE_CACHE, { recursive: true, force: true })
  return figures
}

async function torturePost(
  { disk, shop }: Place,
  folder: string,
  random: Random,
  figures: TortureFigures,
): Promise<void> {
  /** The credits of orders that ElevenLabs took, and that the Member had repeated for want of an answer. */
  const lost: number[] = []
  let orderAgain: TorturedOrder['orderAgain']
  let isHandedIn = false
  for (let start = 1; start <= MOST_STARTS && !isHandedIn; start += 1) {
    const order = { folder, shop: shop.address, timeoutMs: random(2) === 0 ? 1000 : 5000, orderAgain }
    const isCruel = start <= CRUEL_STARTS
    if (isCruel) figures.faults += misbehave(shop, random)
    const making = startMaking(order)
    const torments = isCruel ? torment(making, { disk, shop }, random, name => (figures[name] += 1)) : []
    const word = await making.ended
    await Promise.all(torments)
    figures.starts += 1
    figures.processesLeft += await processesLeft(folder)
    if (!(await isReadable(folder))) figures.journalsUnreadable += 1

    const { ok, failed } = typeof word === 'object' && 'result' in word ? word.result : {}
    isHandedIn = ok === true
    if (failed?.kind !== 'may_have_charged') continue
    // The Member looks at the tool first. Retry step collects what is known, and finds what Higgsfield shows.
    const missing = await creditsMissing(shop, folder, failed.tool)
    const isUnanswered = (await readJournal(folder)).steps[failed.step.id]?.ordering !== undefined
    if (!isUnanswered || (failed.tool === 'higgsfield' && missing > 0)) continue
    const forgotten = lost.reduce((sum, credits) => sum + credits, 0)
    if (missing > forgotten) lost.push(missing - forgotten)
    orderAgain = { step: failed.step.id, retry: (orderAgain?.retry ?? 0) + 1 }
  }
  if (!isHandedIn) figures.neverEnded += 1
  await compareBooks(shop, folder, lost, figures)
  rmSync(folder, { recursive: true, force: true })
}

/** Compares what was sold to a Post with what its journal says. */
async function compareBooks(
  shop: PaidToolStandIn,
  folder: string,
  lost: readonly number[],
  figures: TortureFigures,
): Promise<void> {
  figures.repeatedByMember += lost.length
  for (const tool of TOOLS) {
    const forgiven = tool === 'elevenlabs' ? lost : []
    const sold = await soldTo(shop, folder, tool)
    figures.sales += sold.length
    figures.paidTwice += Math.max(0, sold.length - 1 - forgiven.length)
    const missing = await creditsMissing(shop, folder, tool)
    if (missing !== forgiven.reduce((sum, credits) => sum + credits, 0)) figures.creditsMissing += 1
  }
}

async function creditsMissing(shop: PaidToolStandIn, folder: string, tool: string | null): Promise<number> {
  const paid = (await soldTo(shop, folder, tool)).reduce((sum, { credits }) => sum + credits, 0)
  return isCostTool(tool) ? paid - spentOnTool(await readJournal(folder), tool) : 0
}

async function soldTo(shop: PaidToolStandIn, folder: string, tool: unknown): Promise<readonly Sale[]> {
  return (await shop.sales()).filter(sale => sale.tool === tool && sale.prompt.includes(`${folder} `))
}

function startMaking(order: TorturedOrder) {
  const program = join(import.meta.dirname, 'tortured-making.ts')
  const making = fork(program, [JSON.stringify(order)], {
    stdio: 'inherit',
    env: { ...process.env, [MARK]: order.folder, NODE_COMPILE_CACHE: CODE_CACHE },
  })
  let last: TorturedWord | undefined
  making.on('message', (word: TorturedWord) => {
    last = word
  })
  const ended = once(making, 'exit').then(() => last)
  return {
    process: making,
    begun: Promise.race([once(making, 'message'), ended]),
    ended,
  }
}

async function isReadable(folder: string): Promise<boolean> {
  return readJournal(folder).then(
    () => true,
    () => false,
  )
}

/** The programs of a making that is over, once they had the time to end. */
async function processesLeft(folder: string): Promise<number> {
  const count = () => {
    const all = execFileSync('ps', ['axeww', '-o', 'state=,command='], { maxBuffer: 1e9 }).toString()
    return all.split('\n').filter(line => line.includes(`${MARK}=${folder} `) && !line.startsWith('Z')).length
  }
  const until = Date.now() + GRACE_MS
  while (count() > 0 && Date.now() < until) await wait(50)
  return count()
}

function namesOf<Name extends string>(record: Readonly<Record<Name, unknown>>): readonly Name[] {
  const names: Name[] = []
  for (const name in record) names.push(name)
  return names
}
