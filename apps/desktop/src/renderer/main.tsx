// The kit's and the screens' own styles build on these.
import './styles/base.css'
import { addWords, speakAlways } from '@vellora/records/core/words.ts'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { correctHebrewLines } from './frame/hebrew-lines.ts'
import { markScrolling } from './frame/mark-scrolling.ts'
import { SessionRoot } from './frame/SessionRoot.tsx'
import { DrawFailureBoundary } from './frame/UnreachableScreen.tsx'
import { useSession } from './frame/use-session.ts'

const { language } = window.vellora
document.documentElement.lang = language
document.documentElement.dir = language === 'he' ? 'rtl' : 'ltr'

// Whoever reads English never loads the Hebrew words.
if (language === 'he') {
  addWords('he', (await import('@vellora/hebrew/he.ts')).HEBREW)
  correctHebrewLines(document.documentElement)
}
speakAlways(language)

markScrolling()
const root = document.getElementById('root')
if (root) {
  createRoot(root).render(
    <StrictMode>
      <DrawFailureBoundary>
        <Vellora />
      </DrawFailureBoundary>
    </StrictMode>,
  )
}

function Vellora() {
  return <SessionRoot session={useSession()} />
}
