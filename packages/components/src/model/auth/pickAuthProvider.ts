const priority = ['phone', 'password', 'google.com', 'apple.com']

/** The provider that represents an account with several sign-in providers; '' if there are none. */
export const pickAuthProvider = (providers: readonly {providerId: string}[]) =>
  priority.find(id => providers.some(({providerId}) => providerId === id)) ?? ''
