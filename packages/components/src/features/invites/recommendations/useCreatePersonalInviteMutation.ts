import Sparkles from 'lucide-react-native/icons/sparkles'
import {useApiCreateMutation} from '@/model/data/calls/apiQueries'
import {t} from '@/translations/translate'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

type NewPersonalInvite =
  | {communityId: string; context: string; type: 'personalInvite'; userId: string}
  | {eventId: string; type: 'eventInvites'; userIds: string[]}

/** Invites an existing user inside the app. */
export const useCreatePersonalInviteMutation = () => {
  const showSnackbar = useShowSnackbar()
  return useApiCreateMutation<unknown, NewPersonalInvite>({
    networkMode: 'always',
    onSuccess: () =>
      showSnackbar({Icon: Sparkles, text: t('invites:invitationSent'), variant: 'dark'}),
  })
}
