const priority = ['phone', 'password', 'google.com', 'apple.com']

/** The way to sign in that an account with several of them is known by; '' without any. */
export const pickAuthProvider = (providers: readonly {providerId: string}[]) =>
  priority.find(id => providers.some(({providerId}) => providerId === id)) ?? ''
