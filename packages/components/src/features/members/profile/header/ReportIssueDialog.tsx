import {NavigationContext} from '@react-navigation/native'
import {useContext, useEffect, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {useTranslation} from '@/translations/useTranslation'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {useMarkSending} from '@/ui/overlays/layers/sendingOverlay'

export const ReportIssueUiState = {ERROR: 3, IDLE: 0, SUBMITTING: 1, SUCCESS: 2} as const
export type ReportIssueUiState = (typeof ReportIssueUiState)[keyof typeof ReportIssueUiState]
const {ERROR, IDLE, SUBMITTING, SUCCESS} = ReportIssueUiState

type ReportIssueDialogProps = {
  entityId: string
  /** For example "user". */
  entityType: string
  onDismiss: () => void
  visible: boolean
}

const functionName = 'trustSafety-reportIssue'

/** Reports abusive content or users to the app's staff. */
export function ReportIssueDialog({
  entityId,
  entityType,
  onDismiss,
  visible,
}: ReportIssueDialogProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const [state, setState] = useState<ReportIssueUiState>(IDLE)
  // Profiles also open in modals.
  useMarkSending(state === SUBMITTING)
  // Sheets and dialogs are rendered outside the screens. Profiles opened from them have no screen to guard.
  const screen = useContext(NavigationContext)
  useEffect(() => {
    if (visible) void WarmUpFunction(functionName, logger)
  }, [logger, visible])

  const report = async () => {
    if (state === SUBMITTING) return
    setState(SUBMITTING)
    const issue = {entityId, entityType}
    logger.logEvent(AnalyticsEvent.REPORT_ISSUE_CONFIRM, issue)
    try {
      const send = FirebaseFunctions().httpsCallable(functionName)
      await send(issue)
      setState(SUCCESS)
    } catch (error) {
      logger.logError(error, 'failed to report', issue)
      setState(ERROR)
    }
  }
  return (
    <>
      {screen && (
        <LeaveGuard
          hasSaveFailed={state === ERROR}
          hasUnsavedChanges={false}
          isSaving={state === SUBMITTING}
        />
      )}
      <NewZorviDialog
        actions={[{color: NewPalette.error.base, label: t('shared:report'), onPress: report}]}
        body={t('members:reportBody')}
        onDismiss={onDismiss}
        title={t('members:reportTitle')}
        visible={visible}
      />
      <FullScreenToast
        icon={state === ERROR ? 'close-circle' : 'check-circle'}
        onDismiss={() => setState(IDLE)}
        testID="report-result"
        text={state === ERROR ? t('members:reportFailed') : t('members:reported')}
        visible={state === ERROR || state === SUCCESS}
      />
    </>
  )
}
