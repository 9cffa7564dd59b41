/** The whole kit on one page, for those who build and test it: `?lang=he` and `?theme=dark` change how it is shown. */
import '../styles/base.css'
import { addWords, speakAlways } from '@vellora/records/core/words.ts'
import { createRoot } from 'react-dom/client'
import { speakStatuses } from '../frame/status-region.ts'
import { KitBehaviour, SAMPLE_BRIDGE } from './kit-page-behaviour.tsx'
import { KitControls } from './kit-page-controls.tsx'
import { KitPieces } from './kit-page-pieces.tsx'
import { KitPosts, SAMPLE_PICTURES } from './kit-page-posts.tsx'
import './kit-page.css'

const asked = new URLSearchParams(location.search)
const language = asked.get('lang') === 'he' ? 'he' : 'en'
document.documentElement.lang = language
document.documentElement.dir = language === 'he' ? 'rtl' : 'ltr'
document.documentElement.dataset.theme = asked.get('theme') ?? 'light'
Object.defineProperty(window, 'vellora', { value: { language, unsaved: SAMPLE_BRIDGE, ...SAMPLE_PICTURES } })

if (language === 'he') addWords('he', (await import('@vellora/hebrew/he.ts')).HEBREW)
speakAlways(language)
speakStatuses()

createRoot(document.getElementById('root') ?? document.body).render(
  <main className="kit">
    {asked.has('behaviour') ? (
      <KitBehaviour />
    ) : (
      <>
        <KitControls />
        <KitPieces />
        <KitPosts />
      </>
    )}
  </main>,
)
