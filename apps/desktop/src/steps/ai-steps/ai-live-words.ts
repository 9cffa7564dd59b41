import { StringDecoder } from 'node:string_decoder'
import { aiLiveProgress, createAiLiveReader } from '@vellora/records/making/ai/ai-live.ts'
import type { StepContext } from '../../runner/run-types.ts'
import type { AiCli } from './ai-cli.ts'

/** Shows at once that the tool is working, and returns the handler that keeps this up to date from its output. */
export function sayWhatTheAiDoes(
  { account, name }: Pick<AiCli, 'account' | 'name'>,
  reportProgress: StepContext['reportProgress'],
): (chunk: Buffer) => void {
  const reader = createAiLiveReader(account)
  const decoder = new StringDecoder('utf8')
  let shown = reader.push('')
  reportProgress(aiLiveProgress(name, shown))
  return chunk => {
    const state = reader.push(decoder.write(chunk))
    if (state === shown) return
    shown = state
    reportProgress(aiLiveProgress(name, state))
  }
}
