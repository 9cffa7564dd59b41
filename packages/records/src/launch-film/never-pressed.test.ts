import { expect, test } from 'vitest'
import { neverPressed } from './never-pressed.ts'

test.each([
  [' Sign-out', true],
  ['Signout ', true],
  ['Delete my account', true],
  ['Close  account settings', true],
  ['Delete account4', false],
  ['Cancel your plan', true],
  ['Cancel', false],
  ['Sign out of all devices', true],
  ['Log me out', true],
  ['Anna · Log out', true],
  ['Anna · Log off', true],
  ['Sign off', true],
  ['Delete workspace', true],
  ['Leave this team', true],
  ['Pay now', true],
  ['Pay $49', true],
  ['Confirm and pay', true],
  ['Place order', true],
  ['Upgrade to Pro', true],
  ['התנתקות', true],
  ['התנתק/י מכל המכשירים', true],
  ['יְצִיאָה', true],
  ['מחיקת החשבון', true],
  ['מחקו את סביבת העבודה', true],
  ['ביטול המנוי', true],
  ['שלם עכשיו', true],
  ['מעבר לתשלום', true],
  ['Payments', false],
  ['Payroll', false],
  ['Design outline', false],
  ['Delete row', false],
  ['Save order', false],
  ['Blog outline', false],
  ['תשלומים', false],
  ['שמירת ההזמנה', false],
  ['מחיקת שורה', false],
  ['ביטול', false],
])('"%s" is never pressed: %s', (name, never) => {
  expect(neverPressed({ role: 'button', name }) !== undefined).toBe(never)
})

test.each([
  ['button', 'Send payment reminder'],
  ['button', 'Remove team member'],
  ['button', 'Upgrade photo'],
  ['button', 'Sign off invoice'],
  ['button', 'Send for sign-off'],
  ['button', 'Sign out visitor'],
  ['button', 'Delete store item'],
  ['button', 'End session'],
  ['button', 'שליחת תזכורת לתשלום'],
  ['button', 'הסרת צוות צילום'],
  ['button', 'ניתוק המכשיר'],
  ['checkbox', 'Buy milk'],
  ['listitem', 'Buy 2 apples'],
  ['link', 'Pay rent'],
  ['row', 'לקנות חלב'],
  ['link', 'יציאה לטיול'],
  ['tab', 'Invoices to pay'],
])('the %s "%s" of a person\'s own work is pressed', (role, name) => {
  expect(neverPressed({ role, name })).toBeUndefined()
})

test.each([
  ['link', 'Buy now', 'it may buy or pay for something'],
  ['listitem', 'Pay $49', 'it may buy or pay for something'],
  ['button', 'Buy 100 credits', 'it may buy or pay for something'],
  ['button', 'Upgrade my plan', 'it may buy or pay for something'],
  ['button', 'Continue to payment', 'it may buy or pay for something'],
  ['button', 'אישור ותשלום', 'it may buy or pay for something'],
  ['button', 'שדרגו לפרו', 'it may buy or pay for something'],
  ['menuitem', 'End membership', 'it ends a subscription'],
  ['link', 'Log out @anna', 'it signs out, or deletes the account'],
  ['link', 'יציאה מהמערכת', 'it signs out, or deletes the account'],
])('the %s "%s" is refused, as %s', (role, name, why) => {
  expect(neverPressed({ role, name })).toBe(
    `the tour presses "${name}", which Vellora never presses (${why}).`,
  )
})
