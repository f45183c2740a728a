import {createContext, useContext} from 'react'
import {LoggingService} from './LoggingService'

/** Without a provider a component may log, and nobody hears it. */
export const LoggingContext = createContext(new LoggingService())

export const useLoggingService = () => useContext(LoggingContext)
