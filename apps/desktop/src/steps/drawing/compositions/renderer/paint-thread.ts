import { setFlagsFromString } from 'node:v8'
import { Worker } from 'node:worker_threads'
import type { Film } from '../composition.ts'

// Each thread reads its TypeScript with WebAssembly. Threads that optimise the calls of that at the same moment can
// take the whole process down, so none does.
setFlagsFromString('--wasm-wrapper-tiering-budget=2147483647')

/** What a thread needs to open the film by itself. */
export type FilmOrder = {
  /** The address of a module that exports `COMPOSITIONS`. */
  readonly compositionsModule: string
  readonly composition: string
  /** As JSON. */
  readonly props: string
  readonly fontsFolder: string
  readonly publicFolder: string
}

export type PaintThreadData = FilmOrder & {
  readonly pixels: SharedArrayBuffer
  readonly footage: SharedArrayBuffer
}

export type PaintAsk = { readonly frame: number; readonly hasFootage: boolean }

export type PaintThread = {
  /** Filled with the frame's footage before `paint` is called. */
  readonly footage: Uint8Array
  /** Returns the frame as RGBA, in a buffer that the next call paints over. One call at a time. */
  readonly paint: (frame: number, hasFootage: boolean) => Promise<Uint8Array>
  readonly stop: () => Promise<void>
}

export function startPaintThread(order: FilmOrder, { size, footageAt }: Film): PaintThread {
  const bytes = size.width * size.height * 4
  const workerData: PaintThreadData = {
    ...order,
    pixels: new SharedArrayBuffer(bytes),
    footage: new SharedArrayBuffer(footageAt ? bytes : 0),
  }
  const worker = new Worker(new URL('./paint-worker.ts', import.meta.url), { workerData })
  const pixels = new Uint8Array(workerData.pixels)
  let painting: PromiseWithResolvers<Uint8Array> | undefined
  let failure: unknown

  function fail(error: unknown) {
    failure ??= error
    painting?.reject(failure)
  }

  worker.on('message', () => painting?.resolve(pixels))
  worker.on('error', fail)
  worker.on('exit', () => fail(new Error('A thread that paints frames ended early.')))

  return {
    footage: new Uint8Array(workerData.footage),
    paint(frame, hasFootage) {
      if (failure) return Promise.reject(failure)
      painting = Promise.withResolvers()
      worker.postMessage({ frame, hasFootage } satisfies PaintAsk)
      return painting.promise
    },
    stop: async () => void (await worker.terminate()),
  }
}
