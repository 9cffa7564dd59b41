import { t } from '@vellora/records/core/words.ts'
import { useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'

/** A voice's own recording, named by its Add-on's id. */
const SAMPLES = import.meta.glob<string>('./voice-samples/*.mp3', {
  eager: true,
  import: 'default',
  query: '?url',
})

const WAVE_HEIGHTS = [6, 12, 18, 10, 22, 14, 8, 20, 24, 11, 16, 7, 19, 13, 9, 5]

export function voiceSampleOf(addonId: string): string | undefined {
  return SAMPLES[`./voice-samples/${addonId}.mp3`]
}

export function VoiceSample({ src, name }: { readonly src: string; readonly name: string }) {
  const audio = useRef<HTMLAudioElement>(null)
  const [isPlaying, setPlaying] = useState(false)
  const stopped = () => setPlaying(false)

  function toggle() {
    if (audio.current?.paused) audio.current.play().catch(stopped)
    else audio.current?.pause()
  }

  return (
    <div className="voice-sample">
      <Button
        icon={isPlaying ? 'pause' : 'play'}
        aria-label={
          isPlaying ? t('Pause the sample of {name}', { name }) : t('Play the sample of {name}', { name })
        }
        onClick={toggle}
      />
      {WAVE_HEIGHTS.map(height => (
        <i key={height} style={{ height }} aria-hidden="true" />
      ))}
      {/* biome-ignore lint/a11y/useMediaCaption: it is the voice that is heard, not what it says */}
      <audio
        ref={audio}
        src={src}
        preload="none"
        onPlay={() => setPlaying(true)}
        onPause={stopped}
        onEnded={stopped}
      />
    </div>
  )
}
