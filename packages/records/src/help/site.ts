import type { Language } from '../core/words.ts'

/** A setting of the build: where the product's site stands, with no closing slash. */
export const SITE_ADDRESS = 'https://vellora.example'

/** A setting of the build: where people write to the maker. */
export const CONTACT_EMAIL = 'hello@vellora.example'

/** A link to write to the maker. */
export const MAIL: Readonly<Record<Language, string>> = {
  en: `<a href="mailto:${CONTACT_EMAIL}">${CONTACT_EMAIL}</a>`,
  he: `<a href="mailto:${CONTACT_EMAIL}" dir="ltr">${CONTACT_EMAIL}</a>`,
}

/** A link to write to the maker and ask for an Invitation. */
export const INVITATION_MAIL: Readonly<Record<Language, string>> = {
  en: `<a href="mailto:${CONTACT_EMAIL}?subject=Vellora%20invitation">${CONTACT_EMAIL}</a>`,
  he: `<a href="mailto:${CONTACT_EMAIL}?subject=Vellora%20invitation" dir="ltr">${CONTACT_EMAIL}</a>`,
}
