/** Waits for the invitations area: access to the phone's contacts counts as given, and none is there. */
const permissions = {
  hasPermissions: true,
  isPending: false,
  requestPermissions: async (_context: string, _openSettingsIfDenied: boolean) => true,
}
const noContacts: {name?: string}[] = []

export const useContactsPermissions = (_query: {enabled: boolean}) => permissions
export const useContactsQuery = (_query: {enabled: boolean; upload: boolean}) => noContacts
