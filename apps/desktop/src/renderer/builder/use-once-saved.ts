import { useState } from 'react'
import type { Builder } from './builder.ts'

type Opened = number | boolean | undefined

/** Closes the sheet in which an edit was saved, unless more was changed there meanwhile. The tab then shows what was saved. */
export function useOnceSaved(
  { dirty, saving }: Pick<Builder['cadence'], 'dirty' | 'saving'>,
  opened: Opened,
  close: () => void,
) {
  const [save, setSave] = useState<{ readonly from: Opened }>()
  if (saving && !save) setSave({ from: opened })
  if (saving || !save) return
  setSave(undefined)
  if (!dirty && opened === save.from) close()
}
