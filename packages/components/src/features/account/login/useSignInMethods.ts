import {keepPreviousData, useQuery} from '@tanstack/react-query'
import {shallowEqual, useSelector} from 'react-redux'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {currentUser, fetchSignInMethodsForEmail} from '@/model/data/firebaseClients'

// The client may know its user only after the first screens. The store hears of it, so these are
// read again then.
const readEmail = () => currentUser()?.email ?? ''
const readIsKnown = () => currentUser() !== null
const readProviders = () => currentUser()?.providerData.map(({providerId}) => providerId) ?? []

/** One id for each way to sign in that the account has. */
export const useCurrentUserAuthProviders = () => useSelector(readProviders, shallowEqual)

/**
 * Whether the person signs in with a password. Whoever signs in by mailed codes has an account of the
 * same kind, so the sign-in service itself is asked.
 */
export const useHasPasswordQuery = () => {
  const email = useSelector(readEmail)
  const mayHave = useCurrentUserAuthProviders().includes('password') && email !== ''
  return useQuery({
    enabled: useSelector(readIsKnown),
    networkMode: 'always',
    // A new address is still the same person's.
    placeholderData: keepPreviousData,
    queryFn: async () =>
      mayHave && (await fetchSignInMethodsForEmail(FirebaseAuth(), email)).includes('password'),
    queryKey: ['hasPassword', email, mayHave],
  })
}
