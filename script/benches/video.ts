/** What our renderer costs for ten seconds of video, beside FFmpeg alone on the very same frames. */
import { execFileSync, spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { availableParallelism, loadavg, tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { argv } from '@vellora/desktop/programs/argv.ts'
import type { RenderOrder } from '@vellora/desktop/steps/drawing/compositions/film-renderer.ts'
import { encoderArguments } from '@vellora/desktop/steps/drawing/compositions/renderer/frame-encoder.ts'
import { lyricProps, promoProps } from '@vellora/desktop/steps/drawing/fixtures/test-props.ts'
import { KINETIC_PALETTES } from '@vellora/examples/kinetic/kinetic-sheet-prompt.ts'
import { KINETIC_MOVES } from '@vellora/records/compositions/kinetic/kinetic-sheet.ts'
import { median } from './median.ts'

/**
 * In seconds. `wall` is elapsed time, while `processor` adds up the work on all cores and so can
 * exceed `wall`.
 */
type Cost = { readonly wall: number; readonly processor: number }
/**
 * `mostTimes` limits our processor time as a multiple of FFmpeg's alone. A scene without it has
 * only the wall limit to meet.
 */
type Scene = { name: string; module: string; composition: string; props: object; mostTimes?: number }

/**
 * 300 frames at 30 a second make the ten seconds that every scene lasts. The shots below are cut
 * to fill exactly that.
 */
const SIZE = { width: 1080, height: 1920, fps: 30, frames: 300 }
const MOST_SECONDS = 10
const RUNS = 3

const drawing = (path: string) => import.meta.resolve(`@vellora/desktop/steps/drawing/${path}`)
const scene = { module: drawing('fixtures/test-compositions.ts'), composition: 'Scene' }
/**
 * One entry for each frame of the video, so `clip.mp4` needs at least 300 frames.
 */
const clip = Array.from({ length: SIZE.frames }, (_, frame) => ({ file: 'clip.mp4', frame }))
/**
 * Ten shots of 30 frames fill the 300. The remainder lets the moves start over when there are
 * fewer than ten.
 */
const kinetic = {
  palette: KINETIC_PALETTES.ember,
  safe: { left: 140, right: 880, top: 340, bottom: 1380 },
  font: { family: 'Bricolage Grotesque', weight: 800, width: 1 },
  look: 'plain',
  shots: Array.from({ length: 10 }, (_, index) => ({
    from: 30 * index,
    frames: 30,
    lines: ['STILL', 'WARM.'],
    size: 220,
    move: KINETIC_MOVES[index % KINETIC_MOVES.length],
    side: index % 2 === 0 ? 'base' : 'alt',
    landsAt: 0,
  })),
}
/**
 * Three shots of 100 frames, each with three kinds of `life` of its own and the same three after
 * them, six in all.
 */
const reel = {
  captions: [],
  show_captions: false,
  shots: [
    ['push', 'smoke', 'glow', 'leaves'],
    ['drift_left', 'shimmer', 'mist', 'rays'],
    ['drift_right', 'snow', 'fireflies', 'dust'],
  ].map(([camera, ...life], index) => ({
    from: 100 * index,
    frames: 100,
    plate: 'picture.png',
    camera,
    figures: [],
    life: [...life, 'clouds', 'light', 'birds'].map(kind => ({ kind })),
    calm: { x: 140, y: 340, w: 740, h: 600 },
    veil: 0.6,
  })),
}

const SCENES: readonly Scene[] = [
  { name: 'words over a picture', ...scene, props: { picture: 'picture.png' }, mostTimes: 3 },
  { name: 'words over a clip', ...scene, props: { footage: clip }, mostTimes: 4 },
  {
    name: 'Kinetic',
    module: drawing('compositions/all-compositions.ts'),
    composition: 'Kinetic',
    props: kinetic,
  },
  {
    name: 'Promo',
    module: drawing('compositions/all-compositions.ts'),
    composition: 'Promo',
    props: promoProps('Never miss a loaf', 'Join the club'),
  },
  {
    name: 'Lyrics',
    module: drawing('compositions/all-compositions.ts'),
    composition: 'Lyrics',
    props: lyricProps('Still warm at seven', 'clip.mp4'),
    mostTimes: 4,
  },
  { name: 'Reel', module: drawing('compositions/all-compositions.ts'), composition: 'Reel', props: reel },
]

const folder = mkdtempSync(join(tmpdir(), 'vellora-bench-'))
const rawFrames = join(folder, 'frames.rgba')
// The functions below are hoisted but constants are not, so whatever `makeMaterial` and `report`
// read has to be declared above this point.
try {
  console.log(
    `${availableParallelism()} cores, load ${loadavg()[0]?.toFixed(1)}; seconds of wall / processor, middle of ${RUNS}`,
  )
  // Has to come before the scenes, whose props name the picture and the clip in this folder.
  makeMaterial()
  for (const each of SCENES) report(each)
} finally {
  rmSync(folder, { recursive: true, force: true })
}

/** Fine detail and a little grain, so that the encoder has as much to do as with a photograph. */
function makeMaterial(): void {
  const source = 'mandelbrot=s=540x960:r=30,scale=1080:1920,noise=alls=6'
  execFileSync('ffmpeg', argv`-v error -f lavfi -i ${source} -frames:v 1 ${join(folder, 'picture.png')}`)
  // Ten seconds at the source's 30 frames a second give the 300 frames that `clip` counts on.
  const encoded = argv`-t 10 -c:v libx264 -preset veryfast -crf 20 -pix_fmt yuv420p ${join(folder, 'clip.mp4')}`
  execFileSync('ffmpeg', argv`-v error -f lavfi -i ${source} ${encoded}`)
  // In the encoder's place it keeps the frames; footage is decoded as ever.
  const keeper = `#!/bin/sh\ncase "$*" in *libx264*) exec cat >'${rawFrames}' ;; *) exec ffmpeg "$@" ;; esac\n`
  // It must be executable, as its path is handed to the renderer in place of `ffmpeg`.
  writeFileSync(join(folder, 'keep-frames'), keeper, { mode: 0o755 })
}

/**
 * Times our render, has the same frames written to `rawFrames`, then times FFmpeg encoding them
 * with the arguments made from the same order. Each scene overwrites the files of the one before.
 */
function report({ name, module, composition, props, mostTimes }: Scene): void {
  const order: RenderOrder = {
    compositionsModule: module,
    composition,
    propsFile: join(folder, 'props.json'),
    fontsFolder: resolve(import.meta.dirname, '../../apps/desktop/resources/fonts/post'),
    publicFolder: folder,
    ffmpeg: 'ffmpeg',
    output: join(folder, 'video.mp4'),
    crf: '18',
    concurrency: 4,
  }
  // The props come last, so a scene that names a field of `SIZE` overrides it here, though not in
  // the arguments for FFmpeg alone.
  writeFileSync(order.propsFile, JSON.stringify({ ...SIZE, ...props }))
  const ours = middleOf(() => render(order))
  // An untimed render that only fills `rawFrames`, which the next line reads as its input.
  render({ ...order, ffmpeg: join(folder, 'keep-frames') })
  const alone = middleOf(() => timed(['ffmpeg', '-v', 'error', ...encoderArguments(order, SIZE)], rawFrames))

  // With 24 s of processor time for ours and 8 s for FFmpeg alone, this is 3.0, which still meets
  // a `mostTimes` of 3.
  const times = ours.processor / alone.processor
  // Without `mostTimes` the ratio is compared with itself, so only the wall time decides. Exactly
  // 10 s is a miss.
  const isMet = ours.wall < MOST_SECONDS && times <= (mostTimes ?? times)
  const aim = `${mostTimes ? `${mostTimes} times, ` : ''}under ${MOST_SECONDS} s`
  console.log(
    `${name.padEnd(22)} ${costText(ours)}   FFmpeg alone ${costText(alone)}   ${times.toFixed(1)} times   (aim: ${aim}: ${isMet ? 'met' : 'MISSED'})`,
  )
  // Sets the code without exiting, so that the other scenes still run and the folder is removed.
  if (!isMet) process.exitCode = 1
}

/**
 * Each render gets a fresh Node process, so its cost includes starting up and loading the modules.
 * `JSON.stringify` turns the address and the order into literals that the script can hold.
 */
function render(order: RenderOrder): Cost {
  const script = join(folder, 'render.mjs')
  const renderer = JSON.stringify(drawing('compositions/film-renderer.ts'))
  writeFileSync(script, `await (await import(${renderer})).renderComposition(${JSON.stringify(order)})`)
  return timed([process.execPath, script])
}

/** The shell's `time` counts all child processes too. */
function timed(command: readonly string[], input = '/dev/null'): Cost {
  // Bash takes the first argument after the script as `$0`, here the input file, and the rest as
  // `$@`, the command. `TIMEFORMAT` prints elapsed, user and system seconds; `LC_ALL=C` keeps a
  // point as the decimal mark.
  const line = 'TIMEFORMAT="%R %U %S"; time "$@" <"$0"'
  const { status, stderr } = spawnSync('bash', ['-c', line, input, ...command], {
    encoding: 'utf8',
    env: { ...process.env, LC_ALL: 'C' },
  })
  // `time` passes on the command's own status, so a failed run ends the benchmark instead of
  // counting as a fast one.
  if (status !== 0) throw new Error(stderr)
  // The command's own messages come first in `stderr`, hence the last three words: "… 6.1 20.5
  // 1.5" gives 6.1 s of wall and 22 s of processor time.
  const [wall = 0, user = 0, system = 0] = stderr.trim().split(/\s+/).slice(-3).map(Number)
  return { wall, processor: user + system }
}

function middleOf(run: () => Cost): Cost {
  // The runs follow one another, as `timed` blocks. The two medians are taken apart, so they may
  // stem from different runs.
  const costs = Array.from({ length: RUNS }, run)
  return {
    wall: median(costs.map(({ wall }) => wall)),
    processor: median(costs.map(({ processor }) => processor)),
  }
}

function costText({ wall, processor }: Cost): string {
  return `${wall.toFixed(1).padStart(5)} / ${processor.toFixed(1).padStart(5)}`
}
