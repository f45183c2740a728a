import {useApiUpdateMutation} from '../../../model/data/apiQueries'

export const useUpdateUserSettingsMutation = () => useApiUpdateMutation()
