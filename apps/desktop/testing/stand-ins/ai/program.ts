const [account] = process.argv.slice(2)
if (account === 'claude') {
  console.log(
    JSON.stringify(
      { loggedIn: true, authMethod: 'claude.ai', email: 'maya@example.com', subscriptionType: 'pro' },
      null,
      2,
    ),
  )
} else {
  console.error('Not logged in')
  process.exitCode = 1
}
