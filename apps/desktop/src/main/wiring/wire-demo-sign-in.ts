import { createDemoSignInKeeper } from '../../demo-sign-in/demo-sign-in-keeper.ts'
import { serveDemoSignIn } from '../handlers/demo-sign-in.ts'
import type { WiringContext } from './context.ts'

export function wireDemoSignIn({ link, vault, log }: WiringContext): void {
  serveDemoSignIn(link, createDemoSignInKeeper({ store: vault, logger: log('making') }))
}
