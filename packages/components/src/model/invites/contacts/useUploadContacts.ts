import {useQueryClient} from '@tanstack/react-query'
import {atom, useAtom, useStore} from 'jotai'
import {useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {FirebaseInstallations} from '@/model/data/FirebaseInstallations'
import type {DeviceContact} from './deviceContact'
import {invalidateContacts} from './invalidateContacts'

/** Contacts are uploaded once per session. Setting the atom to "due" uploads them again. */
export const ContactsUploadAtom = atom<'done' | 'due' | 'failed' | 'running'>('due')

/** Whether an upload was started in this session. Signing out doesn't reset it. */
export const HasUploadedContactsAtom = atom(get => get(ContactsUploadAtom) !== 'due')

/** Uploads the names and phone numbers of the user's contacts, and nothing else. */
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
    // Only the new feed shows whether any contacts are in a group.
    await invalidateContacts(queryClient)
    setState('done')
  })
  useEffect(() => {
    if (isSignedIn && contacts.length > 0) void upload()
  }, [contacts, isSignedIn, state])
}
