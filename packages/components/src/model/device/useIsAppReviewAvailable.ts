import {useEffect, useState} from 'react'
import {isAppReviewAvailable} from './appReview'

export const useIsAppReviewAvailable = () => {
  const [isAvailable, setIsAvailable] = useState(false)
  useEffect(() => void isAppReviewAvailable().then(setIsAvailable), [])
  return isAvailable
}
