import {useQueryClient} from '@tanstack/react-query'
import {atom, useAtom, useStore} from 'jotai'
import {useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {FirebaseInstallations} from '@/model/data/FirebaseInstallations'
import {InvalidateDiscoveryFeed} from '@/model/groups/discovery/useDiscoveryFeedQuery'
import type {DeviceContact} from './deviceContact'

/** Once a run of the app, whoever asks first; set to "due" once more, it is tried again. */
export const ContactsUploadAtom = atom<'done' | 'due' | 'failed' | 'running'>('due')

/** An upload has begun in this run; signing out changes nothing about it. */
export const HasUploadedContactsAtom = atom(get => get(ContactsUploadAtom) !== 'due')

/** Tells the back end whom the person knows: names and numbers, and nothing else of them. */
export const useUploadContacts = (contacts: readonly DeviceContact[]) => {
  const atoms = useStore()
  const [state, setState] = useAtom(ContactsUploadAtom)
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const isSignedIn = useSelector(selectActiveUserId) !== ''

  const upload = useEffectEvent(async () => {
    if (atoms.get(HasUploadedContactsAtom)) return
    setState('running')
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
      setState('failed')
      return
    }
    // What the back end works out of them has changed.
    void queryClient.invalidateQueries({queryKey: ['inviteRecommendations']})
    void queryClient.invalidateQueries({queryKey: ['myContactsByGroup']})
    // Until then nobody can say that none of them is in a group.
    await InvalidateDiscoveryFeed(queryClient)
    setState('done')
  })
  useEffect(() => {
    if (isSignedIn && contacts.length > 0) void upload()
  }, [contacts, isSignedIn, state])
}
