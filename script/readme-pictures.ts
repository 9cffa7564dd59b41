import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { TO_JPEG_COLOURS } from '../apps/desktop/src/programs/video-colours.ts'
import { launchVellora } from '../apps/desktop/testing/journeys/launcher/launch.ts'

const PICTURES = join(import.meta.dirname, '../docs/pictures')
const MADE = process.argv[2] ?? join(import.meta.dirname, '../made-examples')

/** The upright videos, each with a second at which it shows what it is. */
const FRAMES = {
  kinetic: 8.5,
  'footage-line': 4,
  'lyric-motion': 5.7,
  'motion-promo': 5,
  talking: 1.4,
  storybook: 28.2,
}

type Vellora = Awaited<ReturnType<typeof launchVellora>>

const ffmpeg = (...args: readonly string[]) => promisify(execFile)('ffmpeg', ['-v', 'error', '-y', ...args])

await mkdir(PICTURES, { recursive: true })
if (existsSync(MADE)) await drawMadePosts()
else
  console.log(`The frames of the Examples stay as they are: ${MADE} is not there (script/examples makes it).`)
await withDemo({}, async vellora => {
  const { page } = vellora
  await take(vellora, 'home')
  await page.locator('.gcard[data-job=approve] .gopen').first().click()
  await page.locator('.ps-sheet .ps-version').first().waitFor()
  await take(vellora, 'post-sheet')
  await page.keyboard.press('Escape')
  await page.locator('[data-section=pipelines]').click()
  await page.getByRole('button', { name: 'Bread in one line', exact: true }).click()
  await page.locator('.builder-sheet:not([data-holding]) .overview-steps > li').first().waitFor()
  await take(vellora, 'builder')
})
await withDemo({ language: 'he', look: 'dark' }, async vellora => {
  await vellora.page.locator('[data-section=stats]').click()
  await vellora.page.locator('main table').first().waitFor()
  await take(vellora, 'stats-hebrew')
})

async function withDemo(
  settings: Parameters<typeof launchVellora>[0],
  look: (vellora: Vellora) => Promise<void>,
): Promise<void> {
  const vellora = await launchVellora({ ...settings, as: 'noa', size: { width: 1440, height: 900 } })
  try {
    const { page } = vellora
    await page.locator('.page-switcher').click()
    await page.getByRole('menuitemradio', { name: /Hollow Bakery/ }).click()
    await page.locator('.page-switcher', { hasText: 'Hollow Bakery' }).waitFor()
    await page.locator('.gcard').first().waitFor()
    await look(vellora)
  } finally {
    await vellora.end()
  }
}

async function take(vellora: Vellora, name: string): Promise<void> {
  const whole = join(PICTURES, `${name}.png`)
  await vellora.page.mouse.move(0, 0)
  await vellora.page.waitForFunction(() =>
    [...document.images].every(image => image.complete || image.y > innerHeight),
  )
  await vellora.page.locator('main [aria-busy=true]').first().waitFor({ state: 'detached' })
  await vellora.picture(whole)
  await ffmpeg('-i', whole, '-q:v', '3', '-pix_fmt', 'yuvj444p', join(PICTURES, `${name}.jpg`))
  await rm(whole)
}

async function drawMadePosts(): Promise<void> {
  const inputs = Object.entries(FRAMES).map(([name, second]) => {
    const video = join(MADE, name, 'video.mp4')
    if (!existsSync(video)) throw new Error(`${video} is not there. Make it first: script/examples ${name}`)
    return ['-ss', String(second), '-i', video]
  })
  const tiles = inputs.map(
    (_, index) => `[${index}:v]scale=270:480,${TO_JPEG_COLOURS},setsar=1,pad=278:480:4:0:white[t${index}];`,
  )
  const row = `${inputs.map((_, index) => `[t${index}]`).join('')}hstack=${inputs.length}`
  const picture = ['-frames:v', '1', '-q:v', '3', join(PICTURES, 'made-posts.jpg')]
  await ffmpeg(...inputs.flat(), '-filter_complex', tiles.join('') + row, ...picture)
}
