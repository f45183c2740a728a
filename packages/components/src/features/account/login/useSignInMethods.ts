import {keepPreviousData, useQuery} from '@tanstack/react-query'
import {shallowEqual, useSelector} from 'react-redux'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {currentUser, fetchSignInMethodsForEmail} from '@/model/data/firebaseClients'

// Firebase Auth may load its user after the first screens are shown. These read it inside `useSelector`,
// because the store changes when the user is loaded.
const readEmail = () => currentUser()?.email ?? ''
const readIsUserLoaded = () => currentUser() !== null
const readProviders = () => currentUser()?.providerData.map(({providerId}) => providerId) ?? []

/** Provider ids of the account's sign-in methods. */
export const useCurrentUserAuthProviders = () => useSelector(readProviders, shallowEqual)

/**
 * Whether the user signs in with a password. Users who sign in with emailed codes have the `password`
 * provider too, so Firebase Auth is asked for the sign-in methods.
 */
export const useHasPasswordQuery = () => {
  const email = useSelector(readEmail)
  const mayHavePassword = useCurrentUserAuthProviders().includes('password') && email !== ''
  return useQuery({
    enabled: useSelector(readIsUserLoaded),
    networkMode: 'always',
    // Keeps the previous result while the one for a new email address is loading.
    placeholderData: keepPreviousData,
    queryFn: async () =>
      mayHavePassword &&
      (await fetchSignInMethodsForEmail(FirebaseAuth(), email)).includes('password'),
    queryKey: ['hasPassword', email, mayHavePassword],
  })
}
