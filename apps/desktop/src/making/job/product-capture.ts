import { loadDemoSignIn, noteRefusedHost } from '../../demo-sign-in/demo-sign-in.ts'
import type { CaptureOptions } from '../../steps/launch-film/capture/product-ways.ts'
import type { RunnerOptions } from './runner-options.ts'

/** How a launch film's steps get into the product of the Post's Pipeline. */
export function productCapture({ ai, store, post }: RunnerOptions): CaptureOptions {
  return {
    ai,
    signIn: () => loadDemoSignIn(store, post.pipelineId),
    onRefusedHost: host => noteRefusedHost(store, post.pipelineId, host),
  }
}
