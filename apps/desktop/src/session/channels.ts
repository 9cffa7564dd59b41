export const SESSION_CHANNELS = {
  state: 'session:state',
  changed: 'session:changed',
  signIn: 'session:sign-in',
  signUp: 'session:sign-up',
  signUpOpen: 'session:sign-up-open',
  signOut: 'session:sign-out',
  retry: 'session:retry',
} as const
