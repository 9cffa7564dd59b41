import type { AddonInstalls } from '@vellora/records/addons/install-standings.ts'
import type { StepAdvice, SwitchOffer } from '@vellora/records/addons/routing/step-advice.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { t } from '@vellora/records/core/words.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { type ReadState, useRead } from '../../kit/state/use-read.ts'

type ToolAdviceReader = {
  readonly of: (stepId: string) => StepAdvice | undefined
  /** Hides the offer from now on. */
  readonly answered: (key: string) => void
}

const HEAD = /^.+ is (?:installed|ready)\. Switch (.+) to it\?$/
const BODY =
  /^It (sounds|reads|looks) (better|as good|as natural|a bit rougher|rougher)( and it's free| and it's on your plan)?(?:(, so each Post costs less|, but each Post costs more)|, so each Post saves about (.+)|, but each Post costs about (.+) more)?\.$/
const SWITCH = /^Switch (.+)$/
const KEEP = /^Keep (.+)$/
const KEPT = /^(.+?) stays (.+)\. Vellora won't ask again\.$/

/** What each tool step could use. `pipelineId` is null for a planning chat's card. */
export function useToolAdvice(
  pipelineId: string | null,
  example: ExampleId,
  tools: readonly StepTool[],
  installs: AddonInstalls | undefined,
): ToolAdviceReader {
  const [keys, setKeys] = useState<ReadonlySet<string>>(new Set())
  const read = useRead<readonly StepAdvice[]>(
    async () =>
      tools.length === 0
        ? { ok: true, value: [] }
        : window.vellora.recipeStart.advice(pipelineId, example, tools),
    [pipelineId ?? 'card', example, ...tools.map(({ stepId, tool }) => `${stepId}=${tool}`)].join(' '),
  )
  useReloadOnInstall(read, installs)
  const signInsChanged = useEffectEvent(() => read.phase === 'ready' && read.catchUp())
  useEffect(() => window.vellora.toolAccounts.onChange(signInsChanged), [])

  return {
    of(stepId) {
      const advice = read.phase === 'ready' ? read.value.find(step => step.stepId === stepId) : undefined
      return advice?.offer && keys.has(advice.offer.key) ? { ...advice, offer: null } : advice
    },
    answered: key => setKeys(before => new Set(before).add(key)),
  }
}

/** `undefined` until the installs are known. */
export function installedKey(installs: AddonInstalls | undefined): string | undefined {
  return installs?.installed.map(({ id }) => id).join(',')
}

/** Reads again whenever the installed Add-ons change after they were first known. */
export function useReloadOnInstall(read: ReadState<unknown>, installs: AddonInstalls | undefined): void {
  const key = installedKey(installs)
  const known = useRef(key)
  const reload = useEffectEvent(() => read.phase !== 'loading' && read.reload())
  useEffect(() => {
    if (known.current !== undefined && known.current !== key) reload()
    known.current = key
  }, [key])
}

/** An offer's English texts in the window's language. One of an unknown form stays as it came. */
export function offerWords(offer: SwitchOffer): SwitchOffer {
  return {
    ...offer,
    head: reworded(offer.head, HEAD, ([step = '']) => {
      const values = { name: offer.toolName, stepName: stepName(step) }
      return offer.isInstalled
        ? t('{name} is installed. Switch {stepName} to it?', values)
        : t('{name} is ready. Switch {stepName} to it?', values)
    }),
    body: reworded(offer.body, BODY, ([verb = '', how = '', free, change, saved, added]) =>
      t('It {does} {amount}{free}{saving}.', {
        does: t(verb),
        amount: t(how),
        free: free ? t(free) : '',
        saving: saved
          ? t(', so each Post saves about {amount}', { amount: saved })
          : added
            ? t(', but each Post costs about {amount} more', { amount: added })
            : change
              ? t(change)
              : '',
      }),
    ),
    switchLabel: reworded(offer.switchLabel, SWITCH, ([step = '']) =>
      t('Switch {stepName}', { stepName: stepName(step) }),
    ),
    keepLabel: reworded(offer.keepLabel, KEEP, ([toolName = '']) =>
      t('Keep {toolName}', { toolName: t(toolName) }),
    ),
    kept: reworded(offer.kept, KEPT, ([step = '', toolName = '']) =>
      t("{stepName} stays {toolName}. Vellora won't ask again.", {
        stepName: stepName(step),
        toolName: t(toolName),
      }),
    ),
  }
}

function reworded(
  text: string,
  form: RegExp,
  word: (parts: readonly (string | undefined)[]) => string,
): string {
  const match = form.exec(text)
  return match ? word(match.slice(1)) : text
}
