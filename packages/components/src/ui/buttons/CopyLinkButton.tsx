import Copy from 'lucide-react-native/icons/copy'
import {useEffect, useState} from 'react'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {NewZorviButton, type NewZorviButtonProps} from './NewZorviButton'

type CopyLinkButtonProps = Pick<NewZorviButtonProps, 'color' | 'label' | 'size' | 'width'> & {
  feedback?: string
  /** In milliseconds. */
  feedbackDuration?: number
  feedbackTestID?: string
  hideIcon?: boolean
  onCopy?: (text: string) => void
  testID?: string
  /** The text to copy. */
  text: string
}

/** Copies a text, then confirms it with a snackbar and a colour change. */
export function CopyLinkButton({
  color = NewPalette.secondary.base,
  feedback,
  feedbackDuration = 3000,
  feedbackTestID = TestId.CopyLinkButton,
  hideIcon = false,
  label,
  onCopy,
  size = 'small',
  testID = TestId.CopyLinkButton,
  text,
  width,
}: CopyLinkButtonProps) {
  const {t} = useTranslation()
  const copyText = useCopyText()
  const showSnackbar = useShowSnackbar()
  const [copies, setCopies] = useState(0)
  const [isCopied, setIsCopied] = useState(false)

  useEffect(() => {
    if (copies === 0) return undefined
    const timer = setTimeout(() => setIsCopied(false), feedbackDuration)
    return () => clearTimeout(timer)
  }, [copies, feedbackDuration])

  const copy = async () => {
    if (!(await copyText(text))) return
    setCopies(count => count + 1)
    setIsCopied(true)
    showSnackbar({
      // Hides the snackbar before the button returns to its normal colour.
      autoDismissTimeoutMs: feedbackDuration - 300,
      testID: feedbackTestID,
      text: feedback ?? t('shared:copiedToClipboard'),
    })
    onCopy?.(text)
  }

  return (
    <NewZorviButton
      IconLeft={hideIcon ? undefined : Copy}
      color={isCopied ? NewPalette.primary.base : color}
      label={label ?? t('shared:copy')}
      mode="outlined"
      onPress={() => void copy()}
      size={size}
      testID={testID}
      width={width}
    />
  )
}
