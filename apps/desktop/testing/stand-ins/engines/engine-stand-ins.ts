/** Voices, hearing, faces, cut-outs and icons on a computer that has none of their models. */
import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { STAND_INS_CACHE } from './speaking.ts'

const KIT_SOURCES = ['kit-files.ts', 'topic-pictures.ts', 'tiny-models.ts', 'onnx-writer.ts']

/** To add to it where few frames of a film are looked at. The tests of HyperFrames have it draw them all. */
export const DRAWN_QUICKLY = { HYPERFRAMES_DRAWN_FPS: '5' }

/** To spread into the environment of a Vellora or a making process that runs from source. */
export function engineStandInEnvironment() {
  return {
    VELLORA_KIT_STAND_INS: kitStandInsFolder(),
    VELLORA_HYPERFRAMES: join(import.meta.dirname, 'transcriber.ts'),
  }
}

/** A source for FFmpeg's lavfi in which the stand-in finds a face, at exactly this box. */
export function drawnFace(
  size: string,
  seconds: number,
  { x, y, w, h }: Readonly<Record<'x' | 'y' | 'w' | 'h', number>>,
) {
  const inside = `lt(hypot((X-${x + w / 2})/${w / 2},(Y-${y + h / 2})/${h / 2}),1)`
  const colour = (skin: number, wall: number) => `'if(${inside},${skin},${wall})'`
  const picture = `color=size=${size}:rate=30,trim=end_frame=1,format=gbrp,geq=r=${colour(224, 40)}:g=${colour(172, 70)}:b=${colour(135, 110)}`
  return `${picture},format=yuv420p,tpad=stop_mode=clone:stop=${Math.round(seconds * 30) - 1}`
}

/** Laid out once for each state of the sources; of two that do so at once, the first wins. */
function kitStandInsFolder(): string {
  const hash = createHash('sha256').update(import.meta.dirname)
  for (const source of KIT_SOURCES) hash.update(readFileSync(join(import.meta.dirname, source)))
  const folder = join(STAND_INS_CACHE, `kits-${hash.digest('hex').slice(0, 12)}`)
  if (existsSync(folder)) return folder
  mkdirSync(STAND_INS_CACHE, { recursive: true })
  const draft = mkdtempSync(`${folder}-`)
  try {
    execFileSync(process.execPath, [join(import.meta.dirname, 'kit-files.ts'), draft])
    renameSync(draft, folder)
  } catch (error) {
    rmSync(draft, { recursive: true, force: true })
    if (!existsSync(folder)) throw error
  }
  return folder
}
