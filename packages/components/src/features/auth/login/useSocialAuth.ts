import {useContext} from 'react'
import {SocialAuthContext} from '../social/SocialAuthContext'

export const useSocialAuth = () => {
  const service = useContext(SocialAuthContext)
  if (!service) throw new Error('useSocialAuth must be used inside a SocialAuthContext')
  return service
}
