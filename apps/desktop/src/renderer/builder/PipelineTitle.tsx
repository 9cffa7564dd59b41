import { t } from '@vellora/records/core/words.ts'
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import type { RenamePipeline } from '../shared/pipelines/pipeline-actions.ts'
import { useOneAtATime } from '../shared/use-one-at-a-time.ts'

/** The Pipeline's name, renamed in place. */
export function PipelineTitle({
  name,
  onRename,
}: {
  readonly name: string
  readonly onRename?: RenamePipeline
}) {
  const [isEditing, setEditing] = useState(false)
  const pencil = useRef<HTMLButtonElement>(null)
  const returnsFocus = useRef(false)

  useLayoutEffect(() => {
    if (!isEditing && returnsFocus.current) pencil.current?.focus()
  }, [isEditing])

  function close(byKey: boolean) {
    returnsFocus.current = byKey
    setEditing(false)
  }

  if (isEditing && onRename) return <NameEdit name={name} onRename={onRename} onClose={close} />
  return (
    <div className="builder-title">
      <h1 className="vl-truncate" dir="auto" title={name}>
        {name}
      </h1>
      {onRename && (
        <Button
          ref={pencil}
          variant="ghost"
          size="sm"
          icon="edit"
          aria-label={t('Rename Pipeline')}
          title={t('Rename Pipeline')}
          onClick={() => setEditing(true)}
        />
      )}
    </div>
  )
}

type NameEditProps = {
  readonly name: string
  readonly onRename: RenamePipeline
  readonly onClose: (byKey: boolean) => void
}

function NameEdit({ name, onRename, onClose }: NameEditProps) {
  const field = useRef<HTMLInputElement>(null)
  const [opened] = useState(name)
  const [typed, setTyped] = useState(name)
  const [problem, setProblem] = useState<string>()
  const { running, run } = useOneAtATime<'rename'>()
  // Taking the field away blurs it, which must not save.
  const isClosed = useRef(false)

  useLayoutEffect(() => {
    field.current?.focus()
    field.current?.select()
  }, [])

  function close(byKey: boolean) {
    isClosed.current = true
    onClose(byKey)
  }

  async function save(byKey: boolean) {
    if (isClosed.current) return
    // A colleague may have renamed it meanwhile.
    const words = [opened, name].includes(typed.trim()) ? null : await run('rename', () => onRename(typed))
    if (words === null) close(byKey)
    else if (words) setProblem(words)
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') {
      // The key would go on to press the pencil, once that has the focus.
      event.preventDefault()
      void save(true)
    }
    if (event.key !== 'Escape' || running) return
    event.stopPropagation()
    close(true)
  }

  return (
    <div className="builder-title">
      <Field
        ref={field}
        aria-label={t('Pipeline name')}
        aria-busy={running !== undefined}
        value={typed}
        error={problem && <span role="alert">{problem}</span>}
        dir="auto"
        autoComplete="off"
        spellCheck={false}
        readOnly={running !== undefined}
        onChange={event => setTyped(event.currentTarget.value)}
        onKeyDown={onKeyDown}
        onBlur={() => void save(false)}
      />
    </div>
  )
}
