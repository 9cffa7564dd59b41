/** The online service's own page for a new password, opened in the person's browser. */
export const FORGOT_PASSWORD_PATH = '/forgot-password'
