/** Waits for the invitations area: the person's contacts, those who are here already first. */
export const ContactsSheet = (_props: {
  context: string
  loggingParams: Record<string, string>
  onDismiss: () => void
  visible: boolean
}) => null

/** Waits for the invitations area: people whom the person may want to invite. */
export const InviteRecommendations = (_props: {context: string; style?: object}) => null
