import { entryWords } from '@vellora/records/actions/action-list.ts'
import { addonSizeText } from '@vellora/records/addons/addon-entry.ts'
import type { AddonShown } from '@vellora/records/agent/changes/agent-addons.ts'
import { t } from '@vellora/records/core/words.ts'
import { removeAddonQuestion } from '../addons.ts'
import { type ChangeCardWords, undoWords } from './change-cards.ts'

type Card<Action> = Extract<AddonShown, { readonly action: Action }>

/** `percent` is how far a download has come, once that is known. */
export function addonChangeCardWords(card: AddonShown, percent?: number): ChangeCardWords {
  const opening = { open: t('Open Add-ons'), screen: 'addons' } as const
  if (card.action === 'remove_addon') return { ...removeWords(card), ...opening }
  return {
    ...(card.action === 'install_addon' ? installWords(card, percent) : updateWords(card, percent)),
    ...opening,
  }
}

function installWords(card: Card<'install_addon'>, percent: number | undefined): ChangeCardWords {
  const { name } = card.addon
  const { size, facts, button, leave } = downloadWords(card)
  return {
    ...undoWords(),
    title: t('Install {name}?', { name }),
    facts,
    button: size ? t('Install · {size}', { size }) : button,
    leave,
    note: t(
      'Nothing is downloaded until you press the button. You can cancel while it downloads, and undo it afterwards.',
    ),
    doing: percent === undefined ? t('Installing…') : t('Installing · {percent}%', { percent }),
    cancel: t('Cancel'),
    cancelNote: t('Cancel stops the download. What is already downloaded is kept for next time.'),
    doneTitle: t('{name} is installed', { name }),
    doneSub: t('Vellora can use it in new Recipes now.'),
    undoneTitle: t('{name} removed', { name }),
    undoneSub: t('It is off this Computer again.'),
    left: t('Nothing was installed.'),
    cancelled: t('Cancelled. Nothing was installed.'),
    failed: t('Not installed'),
  }
}

function updateWords(card: Card<'update_addon'>, percent: number | undefined): ChangeCardWords {
  const { name } = card.addon
  const { from, to } = card.versions
  const { size, facts, button, leave } = downloadWords(card)
  return {
    title: t('Update {name}?', { name }),
    facts: [t('From {from} to {to}.', { from, to }), ...facts],
    button: size ? t('Update · {size}', { size }) : button,
    leave,
    note: t(
      "The old version keeps working until the new one is ready. An update can't be undone: the old version is deleted once the new one works.",
    ),
    doing: percent === undefined ? t('Updating…') : t('Updating · {percent}%', { percent }),
    cancel: t('Cancel'),
    cancelNote: t('Cancel stops the download. {name} stays as it is.', { name }),
    doneTitle: t('{name} is updated', { name }),
    doneSub: t('It is at {to} now. New Posts use it.', { to }),
    left: t('Nothing was updated.'),
    cancelled: t('Cancelled. {name} stays as it is.', { name }),
    failed: t('Not updated'),
  }
}

function removeWords({ addon: { name }, remove }: Card<'remove_addon'>): ChangeCardWords {
  const { again, pulled } = remove
  const { question, detail, confirm, leave } = removeAddonQuestion(name, remove)
  const never = pulled
    ? t("Vellora pulled it from Add-ons, so it can't be installed again.")
    : t("It can't be installed again from here.")
  return {
    ...(again && undoWords()),
    badge: t('Needs your OK'),
    title: question,
    facts: [detail, again ? t('Undo downloads it again.') : never],
    button: confirm,
    danger: true,
    leave,
    doing: t('Removing…'),
    doneTitle: t('{name} removed', { name }),
    doneSub: again
      ? t('It is off this Computer.')
      : t("It is off this Computer, and can't be installed again from here."),
    undoneTitle: t('{name} is installed', { name }),
    undoneSub: t('It is back on this Computer.'),
    left: t('Nothing was removed.'),
    failed: t('Not removed'),
  }
}

function downloadWords({ action, download }: Card<'install_addon' | 'update_addon'>) {
  const size = download && addonSizeText(download.mb)
  const once = (download?.once ?? []).map(({ name, mb }) =>
    t('Includes {size} for {name}, which comes only once.', { size: addonSizeText(mb), name }),
  )
  return { ...entryWords(action), size, facts: size ? [t('{size} to download.', { size }), ...once] : [] }
}
