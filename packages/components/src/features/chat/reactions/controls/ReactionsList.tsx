import {useContext, useState} from 'react'
import {Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View} from 'react-native'
import {useSelector} from 'react-redux'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {resolveToneAppliedReactionSymbol} from '@/model/chat/reactions/reactionRules'
import {makeReactionListForMessageSelector} from '@/model/chat/reactions/reactionsSelectors'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {t} from '@/translations/translate'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {FocusTrap} from '@/ui/focus/FocusTrap'
import {FadeInView} from '@/ui/layout/FadeInView'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const rowHeight = 50

/** A panel with the users who have reacted to a message. */
export function ReactionsList({messageId, onClose}: {messageId: string; onClose: () => void}) {
  const {height: windowHeight} = useWindowDimensions()
  const {onUserPress, threadId, threadType} = useContext(ChatScreenContext)
  const [selectReactions] = useState(() => makeReactionListForMessageSelector(threadId, messageId))
  const reactions = useSelector(selectReactions)
  const height = Math.min(windowHeight / 2, (reactions.length + 1) * rowHeight + 100)

  return (
    <View style={styles.cover}>
      <FadeInView style={styles.cover}>
        <Pressable
          accessible={false}
          onPress={onClose}
          style={[styles.cover, styles.dim]}
          tabIndex={-1}
        />
      </FadeInView>
      <FadeInView moveUpBy={height} style={[styles.panel, {height}]}>
        <FocusTrap label={t('chats:reactions')} onEscape={onClose} style={styles.content}>
          <View style={styles.top}>
            <ZorviTypography role="heading" style={TextStyles.h6}>
              {t('chats:reactions')}
            </ZorviTypography>
            <CloseButton backgroundColor="none" onPress={onClose} style={styles.close} />
          </View>
          <ScrollView>
            {reactions.map(([reactionId, reaction]) => (
              <View key={reactionId} style={styles.row}>
                <MemberListItemCompact
                  fetchUserProfile={!ThreadTypeUtils.IsCommunityBased(threadType)}
                  onPress={() => onUserPress(reaction.userId)}
                  right={
                    <Text style={styles.symbol}>{resolveToneAppliedReactionSymbol(reaction)}</Text>
                  }
                  userId={reaction.userId}
                />
              </View>
            ))}
          </ScrollView>
        </FocusTrap>
      </FadeInView>
    </View>
  )
}

const styles = StyleSheet.create({
  close: {position: 'absolute', right: 10},
  content: {flex: 1},
  cover: StyleSheet.absoluteFill,
  dim: {backgroundColor: '#0009'},
  panel: {
    backgroundColor: NewPalette.bg,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    bottom: 0,
    left: 0,
    position: 'absolute',
    right: 0,
  },
  row: {height: rowHeight, justifyContent: 'center', marginHorizontal: 20},
  symbol: {fontSize: 30, lineHeight: 38},
  top: {alignItems: 'center', height: rowHeight, justifyContent: 'center'},
})
