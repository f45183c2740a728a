import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {createListeners} from '@/model/store/createListeners'
import type {GandroColumn} from './GandroColumn'

export type FlowPosition = {
  /** Index in `columns`; -1 until the first step shows. */
  activeColumn: number
  /** All declared steps, in order. */
  availableColumns: readonly GandroColumn[]
  /** The steps shown so far, including those after the current one if the user went back. */
  columns: readonly GandroColumn[]
  /** -1 until the steps are registered, then the number of times the flow advanced. */
  totalColumns: number
}

type FlowSettings = {
  closeKeyboard: () => void
  /** Name of the flow in analytics events. */
  context: string
  contextData?: object
  logger: Pick<LoggingService, 'logError' | 'logEvent'>
  onComplete?: (data?: object) => unknown
  onDismiss?: (completed: boolean) => void
  onError?: (error: unknown) => void
  /** Whether a dismissed flow discards its steps and position. */
  resetFlow: boolean
}

export const unregisteredPosition: FlowPosition = {
  activeColumn: -1,
  availableColumns: [],
  columns: [],
  totalColumns: -1,
}

/** Renders the new step before the slide animation starts. */
const ADVANCE_DELAY_MS = 100

/** Controls an ordered list of steps, each of which decides whether it applies. */
export class StepFlow {
  private hasStarted = false
  private readonly listeners = createListeners()
  /** The pending step change. Only one at a time; going back or dismissing the flow cancels it. */
  private pendingAdvance: symbol | undefined
  private position = unregisteredPosition
  private settings: FlowSettings

  constructor(settings: FlowSettings) {
    this.settings = settings
  }

  updateSettings(settings: FlowSettings) {
    this.settings = settings
  }

  readonly subscribe = this.listeners.subscribe

  readonly getPosition = () => this.position

  readonly register = (availableColumns: readonly GandroColumn[]) =>
    this.moveTo({availableColumns, totalColumns: 0})

  /** Shows the first step. Only the first call has an effect. */
  readonly start = () => {
    if (this.hasStarted) return
    this.hasStarted = true
    void this.next()
  }

  /**
   * Shows the next step that applies, or completes the flow and resolves to true after `onComplete`. Calls
   * from a step other than the current one are ignored: its upload may have finished after the user moved on.
   */
  readonly next = async (data?: object, fromScreen?: string): Promise<boolean> => {
    if (this.pendingAdvance) return false
    if (fromScreen !== undefined && fromScreen !== this.currentScreen()) return false
    const advance = Symbol('advance')
    this.pendingAdvance = advance
    const {closeKeyboard, context, contextData, logger} = this.settings
    const screen = this.currentScreen()
    closeKeyboard()

    let nextColumn: GandroColumn | undefined
    try {
      nextColumn = await this.findNextColumn({...contextData, ...data})
    } catch (error) {
      if (this.pendingAdvance !== advance) return false
      this.pendingAdvance = undefined
      logger.logError(error, 'zorvi onNext failed', {context, screen})
      this.settings.onError?.(error)
      return false
    }
    if (this.pendingAdvance !== advance) return false

    const {activeColumn, columns, totalColumns} = this.position
    if (!nextColumn) {
      logger.logEvent(AnalyticsEvent.Flow_Complete, {
        context,
        screen,
        totalColumns: totalColumns + 1,
      })
      const completion = this.settings.onComplete?.(data)
      this.dismiss(true)
      await completion
      return true
    }

    logger.logEvent(AnalyticsEvent.Flow_Next, {context, nextScreen: nextColumn.screenName, screen})
    this.moveTo({columns: [...columns.slice(0, activeColumn + 1), nextColumn]})
    setTimeout(() => {
      if (this.pendingAdvance !== advance) return
      this.pendingAdvance = undefined
      this.moveTo({activeColumn: activeColumn + 1, totalColumns: totalColumns + 1})
    }, ADVANCE_DELAY_MS)
    return false
  }

  readonly back = () => {
    const {closeKeyboard, context, logger} = this.settings
    logger.logEvent(AnalyticsEvent.Flow_Back, {context, screen: this.currentScreen()})
    closeKeyboard()
    const {activeColumn} = this.position
    if (activeColumn <= 0) {
      this.dismiss(false)
      return
    }
    this.pendingAdvance = undefined
    this.moveTo({activeColumn: activeColumn - 1})
  }

  readonly dismiss = (completed: boolean) => {
    const {closeKeyboard, context, logger, onDismiss, resetFlow} = this.settings
    if (!completed) {
      logger.logEvent(AnalyticsEvent.Flow_Dismiss, {context, screen: this.currentScreen()})
    }
    closeKeyboard()
    this.pendingAdvance = undefined
    if (resetFlow) this.moveTo(unregisteredPosition)
    onDismiss?.(completed)
  }

  private currentScreen() {
    return this.position.columns[this.position.activeColumn]?.screenName ?? ''
  }

  /** Checks the steps in order and stops at the first that applies. */
  private async findNextColumn(data: object) {
    const {availableColumns} = this.position
    const screen = this.currentScreen()
    const start = availableColumns.findIndex(({screenName}) => screenName === screen) + 1
    for (const column of availableColumns.slice(start)) {
      if (await column.shouldShow(data)) return column
    }
    return undefined
  }

  private moveTo(change: Partial<FlowPosition>) {
    this.position = {...this.position, ...change}
    this.listeners.notify()
  }
}
