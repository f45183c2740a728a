import {useRef} from 'react'
import {randomUuid} from '@/model/device/randomUuid'

/**
 * Names a request by what it asks for: when it is sent again because its answer got lost, the back
 * end knows it and does nothing twice.
 */
export const useRequestId = () => {
  const last = useRef({content: '', id: ''})
  return (content: object) => {
    const text = JSON.stringify(content)
    if (last.current.content !== text) last.current = {content: text, id: randomUuid()}
    return last.current.id
  }
}
