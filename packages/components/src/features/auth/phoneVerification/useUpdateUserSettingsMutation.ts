import {useApiUpdateMutation} from '../../data/apiQueries'

export const useUpdateUserSettingsMutation = () => useApiUpdateMutation()
