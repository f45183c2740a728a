import {useQueryClient} from '@tanstack/react-query'
import {atom, useStore} from 'jotai'
import {useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {FirebaseInstallations} from '@/model/data/FirebaseInstallations'
import {InvalidateDiscoveryFeed} from '@/model/groups/discovery/useDiscoveryFeedQuery'
import type {DeviceContact} from './deviceContact'

/** Once a run of the app, whoever asks first. */
export const HasUploadedContactsAtom = atom(false)

/** Tells the back end whom the person knows: names and numbers, and nothing else of them. */
export const useUploadContacts = (contacts: readonly DeviceContact[]) => {
  const atoms = useStore()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const isSignedIn = useSelector(selectActiveUserId) !== ''

  const upload = useEffectEvent(async () => {
    if (atoms.get(HasUploadedContactsAtom)) return
    atoms.set(HasUploadedContactsAtom, true)
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'contacts-contactsUpdated',
        payload: {
          contacts: contacts.map(({name, phoneNumbers}) => ({
            name,
            phoneNumbers: phoneNumbers.map(({number}) => number),
          })),
          installationId: await FirebaseInstallations.getId(),
        },
      })
    } catch (error) {
      logger.logWarning(error, 'the contacts could not be uploaded', {count: contacts.length})
      return
    }
    // What the back end works out of them has changed.
    void InvalidateDiscoveryFeed(queryClient)
    void queryClient.invalidateQueries({queryKey: ['inviteRecommendations']})
    void queryClient.invalidateQueries({queryKey: ['myContactsByGroup']})
  })
  useEffect(() => {
    if (isSignedIn && contacts.length > 0) void upload()
  }, [contacts, isSignedIn])
}
