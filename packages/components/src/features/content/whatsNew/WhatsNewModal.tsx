import {useEffect, useEffectEvent, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserImpression} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {formatLongDate} from '@/model/time/dateFormats'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {WHATS_NEW_ARTICLES, type WhatsNewArticle, type WhatsNewBullet} from './whatsNewArticles'

const articlesPerPage = 3

export function WhatsNewModal({onDismiss, visible}: {onDismiss: () => void; visible: boolean}) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  return (
    <NativeModal
      closeButton
      onDismiss={() => {
        logger.logEvent(AnalyticsEvent.WhatsNew_Close)
        onDismiss()
      }}
      title={t('whatsNew:title')}
      closesWithScreen
      visible={visible}
    >
      {visible && <Articles />}
    </NativeModal>
  )
}

/** Shows the latest released article first. */
function Articles() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [count, setCount] = useState(1)
  const [newest] = useState(() => {
    const now = Date.now()
    return WHATS_NEW_ARTICLES.filter(({date}) => date.getTime() <= now).slice(0, 1)
  })
  const shown = count === 1 ? newest : WHATS_NEW_ARTICLES.slice(0, count)

  const recordOpening = useEffectEvent(() => {
    logger.logEvent(AnalyticsEvent.WhatsNew_Open)
    void dispatch(IncrementUserImpression('WhatsNewModal'))
  })
  useEffect(() => recordOpening(), [])

  return (
    <DropShadowScrollView contentContainerStyle={styles.content}>
      {shown.map(article => (
        <Article article={article} key={article.id} />
      ))}
      {count < WHATS_NEW_ARTICLES.length && (
        <View style={styles.more}>
          <NewZorviButton
            label={t('whatsNew:seeMore')}
            onPress={() => {
              logger.logEvent(AnalyticsEvent.WhatsNew_SeeMore)
              setCount(shown.length + articlesPerPage)
            }}
          />
        </View>
      )}
    </DropShadowScrollView>
  )
}

function Article({article: {date, sections}}: {article: WhatsNewArticle}) {
  const {t} = useTranslation()
  return (
    <View style={styles.article}>
      <ZorviTypography role="heading" style={TextStyles.h6} variant="title2-semibold">
        {formatLongDate(date.getTime())}
      </ZorviTypography>
      <HorizontalSeparator />
      {sections.map(({bullets = [], title}) => (
        <View key={title} style={styles.section}>
          <ZorviTypography variant="body1-semibold">{t(title)}</ZorviTypography>
          {bullets.map(bullet => (
            <Bullet bullet={bullet} key={`${bullet.leadText}${bullet.text}${bullet.link?.[1]}`} />
          ))}
        </View>
      ))}
    </View>
  )
}

function Bullet({bullet: {hideBullet, leadText, link, text}}: {bullet: WhatsNewBullet}) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  return (
    <View style={styles.bullet}>
      {!hideBullet && <ZorviTypography aria-hidden>•</ZorviTypography>}
      <ZorviTypography style={styles.bulletText}>
        {!!leadText && (
          <ZorviTypography variant="body1-semibold">
            {t(leadText) + textSeparator()}
          </ZorviTypography>
        )}
        {text && t(text) + textSeparator()}
        {link && (
          <ZorviTypography
            onPress={() => {
              const [linkText, linkUrl] = link
              logger.logEvent(AnalyticsEvent.WhatsNew_Link, {linkText, linkUrl, text})
              navigation.goToExternalUri(linkUrl)
            }}
            role="link"
            style={TextStyles.link}
          >
            {t(link[0])}
          </ZorviTypography>
        )}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  article: {gap: StyleConstants.SPACING},
  bullet: {flexDirection: 'row', gap: 11, paddingLeft: 8, paddingRight: 16},
  bulletText: {flex: 1},
  content: {gap: 32, padding: StyleConstants.SPACING, paddingBottom: 100},
  more: {alignItems: 'center'},
  section: {gap: 8},
})
