import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

/** What the demo's Posts are made of. */
export type DemoMedia = { readonly covers: readonly Buffer[]; readonly video: Buffer }

const COLOURS = ['0x5b3fd9:c1=0xf2c14e', '0x0b6b5f:c1=0xf6f4fb', '0xa8326b:c1=0x16131d']
const SECONDS = 6
const MOST_BYTES = 32 * 1024 * 1024

const run = promisify(execFile)

/** Draws them with FFmpeg; nothing where there is none. */
export async function drawDemoMedia(): Promise<DemoMedia | undefined> {
  try {
    const covers = COLOURS.map(colour =>
      draw(colour, 1, ['-frames:v', '1', '-f', 'image2pipe', '-c:v', 'mjpeg']),
    )
    const video = draw(COLOURS[0] ?? '', SECONDS, [
      ...['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p'],
      ...['-movflags', 'frag_keyframe+empty_moov', '-f', 'mp4'],
    ])
    return { covers: await Promise.all(covers), video: await video }
  } catch {
    return undefined
  }
}

async function draw(colours: string, seconds: number, output: readonly string[]): Promise<Buffer> {
  const source = `gradients=s=540x960:r=12:speed=0.04:d=${seconds}:c0=${colours}`
  const args = ['-v', 'error', '-f', 'lavfi', '-i', source, ...output, 'pipe:1']
  const { stdout } = await run('ffmpeg', args, { encoding: 'buffer', maxBuffer: MOST_BYTES })
  return stdout
}
