import type { DemoSignIn } from '@vellora/records/launch-film/demo-sign-in.ts'
import { call } from '@vellora/records/window/window-call.ts'

/** Says whether a demo sign-in is kept for the Pipeline, never what it is. */
export type DemoSignInAnswer =
  | {
      readonly ok: true
      readonly saved: boolean
      /** Another site that asked for the sign-in and did not get it. */
      readonly refusedHost?: string | undefined
    }
  | { readonly ok: false; readonly message: string }

/** `address` is the product's web address beside the form: the sign-in is then used on that host only. */
type TypedDemoSignIn = DemoSignIn & { readonly address?: string }

/** The window's calls about a launch film's demo sign-in. */
export const DEMO_SIGN_IN_CHANNELS = {
  /** With `address`, a sign-in that is kept for another host counts as none. */
  status: call<[pipelineId: string, address?: string], DemoSignInAnswer>('demo-sign-in:status'),
  save: call<[pipelineId: string, typed: TypedDemoSignIn], DemoSignInAnswer>('demo-sign-in:save'),
  /** Has the sign-in typed on that other site too. */
  allow: call<[pipelineId: string, refusedHost: string], DemoSignInAnswer>('demo-sign-in:allow'),
  remove: call<[pipelineId: string], DemoSignInAnswer>('demo-sign-in:remove'),
}
