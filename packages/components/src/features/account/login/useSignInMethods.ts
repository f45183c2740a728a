import {useQuery} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {selectAuthProvider} from '../../auth/authSelectors'
import {currentUser, fetchSignInMethodsForEmail} from '../../data/firebaseClients'
import {FirebaseAuth} from '../../data/FirebaseAuth'

/** One id for each way to sign in that the account has. */
export const useCurrentUserAuthProviders = () => {
  // Changes when the client knows its user, which can be after the first screens.
  useSelector(selectAuthProvider)
  return currentUser()?.providerData.map(({providerId}) => providerId) ?? []
}

/**
 * Whether the person signs in with a password. Whoever signs in by mailed codes has an account of the
 * same kind, so the sign-in service itself is asked.
 */
export const useHasPasswordQuery = () => {
  const email = currentUser()?.email ?? ''
  const mayHave = useCurrentUserAuthProviders().includes('password')
  return useQuery({
    enabled: mayHave && email !== '',
    networkMode: 'always',
    queryFn: async () =>
      (await fetchSignInMethodsForEmail(FirebaseAuth(), email)).includes('password'),
    queryKey: ['hasPassword', email],
  })
}
