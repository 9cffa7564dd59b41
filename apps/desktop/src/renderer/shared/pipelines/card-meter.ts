import { t } from '@vellora/records/core/words.ts'
import type { SlotsBody } from '../../logic/pipelines/pipeline-card-body.ts'

export type CardMeter = {
  readonly label: string
  readonly done: number
  readonly of: number
  readonly note: string | null
}

export function cardMeter(body: SlotsBody): CardMeter {
  if (body.kind === 'slots')
    return { label: t('Posts planned'), done: body.filled, of: body.kept, note: body.note }
  const { done, of, next } = body.progress
  return { label: t('Setup'), done, of, note: next }
}
