import {useApiUpdateMutation} from '@/model/data/calls/apiQueries'

export const useUpdateUserSettingsMutation = () => useApiUpdateMutation()
