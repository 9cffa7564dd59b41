import { t } from '@vellora/records/core/words.ts'
import { WindowStrip } from '../shared/frame/WindowStrip.tsx'
import { ProductMark } from '../shared/tools/ProductMark.tsx'
import './screens.css'

/** Shown until the main process knows who is signed in: most often too briefly to be seen. */
export function StartingScreen() {
  return (
    <>
      <WindowStrip />
      <main className="screen screen-starting" aria-busy="true" aria-label={t('Vellora is starting')}>
        <ProductMark size={48} />
      </main>
    </>
  )
}
