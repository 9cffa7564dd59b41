import { t } from '@vellora/records/core/words.ts'
import { ProductMark } from '../shared/tools/ProductMark.tsx'
import { WindowStrip } from './WindowStrip.tsx'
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
