import {
  Children,
  cloneElement,
  Fragment,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useState,
} from 'react'
import {Platform, type StyleProp, Text, type TextStyle, View} from 'react-native'
import {copyText} from '@/model/device/copyText'
import {t} from '@/translations/translate'
import {TextStyles} from '@/ui/look/textStyles'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {splitLinks} from './splitLinks'
import {useOpenLink} from './useOpenLink'
import {ZorviTypography} from './ZorviTypography'

type ZorviHyperlinkProps = {
  children: ReactNode
  /** The whole text, if the children only show its beginning. */
  fullText?: string
  linkStyle?: StyleProp<TextStyle>
  linkText?: string | ((link: string) => string)
  onPress?: () => void
}

/** Components whose children are searched for links. */
const textComponents = new Set<unknown>([Fragment, Text, View, ZorviTypography])

const isTextComponent = (node: ReactNode): node is ReactElement<{children?: ReactNode}> =>
  isValidElement(node) && textComponents.has(node.type)

const isText = (node: ReactNode) => typeof node === 'string' || typeof node === 'number'

const renderLinks = (
  nodes: ReactNode,
  renderLink: (link: string, text: string, key: number) => ReactNode,
  fullText?: string,
): ReactNode =>
  Children.map(nodes, node => {
    if (typeof node === 'string') {
      const parts = splitLinks(node, fullText).map(({link, text}, index) =>
        link ? renderLink(link, text, index) : text,
      )
      // A browser that translates the page moves its texts. React then fails to remove a text between links,
      // but not the element around them, which is replaced whenever the text changes.
      return Platform.OS === 'web' ? <Text key={node}>{parts}</Text> : parts
    }
    return isTextComponent(node)
      ? cloneElement(node, undefined, renderLinks(node.props.children, renderLink, fullText))
      : node
  })

/** Browsers then show the URL in the status bar and offer their context menu. */
const browserLink = (link: string) => (Platform.OS === 'web' ? {href: link} : undefined)

/** Turns URLs in its text into links. Links to the app open inside the app. */
export function ZorviHyperlink({
  children,
  fullText,
  linkStyle = TextStyles.link,
  linkText,
  onPress,
}: ZorviHyperlinkProps) {
  const [outcome, setOutcome] = useState<CopyOutcome>()
  const linkedText = renderLinks(
    children,
    (link, text, key) => (
      <LinkText key={key} link={link} onCopied={setOutcome} onPress={onPress} style={linkStyle}>
        {typeof linkText === 'function' ? linkText(link) : (linkText ?? text)}
      </LinkText>
    ),
    fullText,
  )

  return (
    <>
      {Children.toArray(children).some(isText) ? <Text>{linkedText}</Text> : linkedText}
      {outcome && (
        <FullScreenToast
          icon={outcome === 'topics:linkCopied' ? 'content-copy' : 'alert-circle'}
          onDismiss={() => setOutcome(undefined)}
          text={t(outcome)}
          visible
        />
      )}
    </>
  )
}

type CopyOutcome = 'shared:copyFailed' | 'topics:linkCopied'

type LinkTextProps = {
  children: string
  link: string
  onCopied: (outcome: CopyOutcome) => void
  onPress?: () => void
  style: StyleProp<TextStyle>
}

/** A component of its own, so that texts without links don't run the hooks for opening one. */
function LinkText({children, link, onCopied, onPress, style}: LinkTextProps) {
  const openLink = useOpenLink()
  const copy = () =>
    copyText(link).then(
      () => onCopied('topics:linkCopied'),
      () => onCopied('shared:copyFailed'),
    )
  return (
    <Text
      {...browserLink(link)}
      onLongPress={copy}
      onPress={event => {
        event.preventDefault()
        onPress?.()
        void openLink(link)
      }}
      role="link"
      style={style}
    >
      {children}
    </Text>
  )
}
