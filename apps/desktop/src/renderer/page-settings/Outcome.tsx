import { Notice } from '../kit/display/Notice.tsx'

/** What a card's last action came to. */
export function Outcome({ problem, notice }: Readonly<Record<'problem' | 'notice', string | undefined>>) {
  if (problem) return <Notice tone="failed">{problem}</Notice>
  return (
    notice && (
      <Notice tone="published" role="status">
        {notice}
      </Notice>
    )
  )
}
