import { t } from '@vellora/records/core/words.ts'
import { useEffect, useState } from 'react'
import { Toast } from '../kit/layers/Toast.tsx'
import { MainToast } from '../shared/frame/MainToast.tsx'

/** Says why Vellora suddenly looks, or speaks, as it did on its first day. */
export function DamagedSettingsToast() {
  const [file, setFile] = useState<string>()
  useEffect(() => {
    window.vellora.settings.takeDamaged().then(
      taken => taken !== undefined && setFile(taken),
      () => {},
    )
  }, [])
  return (
    <MainToast>
      {file !== undefined && (
        <Toast
          tone="error"
          title={t("This computer's settings were damaged")}
          text={t(
            'Vellora uses the usual ones until you choose yours again in Settings. The damaged file was set aside as {file}.',
            { file },
          )}
          onDismiss={() => setFile(undefined)}
        />
      )}
    </MainToast>
  )
}
